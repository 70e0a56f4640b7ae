import { type CSSProperties, useEffect, useState } from 'react';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { ClampedText } from '../text/clamped_text.tsx';
import fitted from '../text/fitted_text.module.css';
import { largestFitting } from '../text/largest_fitting.ts';
import type { FitRule } from '../text/text_fitter.ts';
import { useTextFit } from '../text/use_text_fit.ts';
import styles from './title_logo.module.css';

const FADE_IN_MS = 220;
/** A logo that comes in time replaces no text. */
const PATIENCE_MS = 600;
const SMALLEST_PERCENT = 55;

interface TitleLogoProps {
  readonly title: string;
  readonly logoUrl?: string | undefined;
  /** Whether one is still being looked for. */
  readonly isLogoPending: boolean;
  readonly maxHeight: number;
  readonly maxWidth: number;
  readonly maxLines: 1 | 2;
}

/** The title as its makers write it, else in plain letters. */
export function TitleLogo(props: TitleLogoProps) {
  const { title, logoUrl, isLogoPending, maxHeight, maxWidth, maxLines } = props;
  const isPatient = usePatience(title, isLogoPending && !logoUrl);
  const text = <TitleText {...{ title, maxLines }} />;
  return (
    <div
      className={styles.slot}
      style={{ '--height': `${maxHeight}px`, '--width': `${maxWidth}px` } as CSSProperties}
    >
      {logoUrl ? (
        <div key={logoUrl} className={styles.logo} role="img" aria-label={title}>
          <NetworkArtwork
            url={logoUrl}
            fit="contain"
            alignment={[-1, 1]}
            fadeInMs={FADE_IN_MS}
            errorView={text}
          />
        </div>
      ) : (
        !isPatient && text
      )}
    </div>
  );
}

/** True for a moment after another title came, as long as its logo may still come. */
function usePatience(title: string, isPending: boolean): boolean {
  const [revealed, setRevealed] = useState<string>();
  useEffect(() => {
    if (!isPending) return undefined;
    const timer = setTimeout(() => setRevealed(title), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [title, isPending]);
  return isPending && revealed !== title;
}

/** How many percent of its size let a title fit into its lines. */
const fitInto =
  (maxLines: number): FitRule<number> =>
  (text, width, ruler) => {
    const fits = (percent: number) => ruler.lineCount(text, (100 * width) / percent) <= maxLines;
    return fits(100) ? undefined : (largestFitting(SMALLEST_PERCENT, 99, fits) ?? SMALLEST_PERCENT);
  };
const RULES = { 1: fitInto(1), 2: fitInto(2) };

function TitleText({ title, maxLines }: { title: string; maxLines: 1 | 2 }) {
  const [ruler, percent = 100] = useTextFit(title, RULES[maxLines], styles.title!);
  return (
    <div className={`${fitted.fitted} ${styles.title}`}>
      <span ref={ruler} className={fitted.ruler} />
      <div style={{ fontSize: `${percent}%` }}>
        <ClampedText text={title} maxLines={maxLines} />
      </div>
    </div>
  );
}
