/*
 * Stacks the logo or title, the line of facts and the overview of a title, and reveals them one
 * after another. The values pass straight through to the parts that draw them.
 */
import { StaggeredReveal } from '../motion/staggered_reveal.tsx';
import { FittingLines } from '../text/fitting_lines.tsx';
import styles from './hero.module.css';
import { HeroMetaLine } from './hero_meta_line.tsx';
import { TitleLogo } from './title_logo.tsx';

/**
 * Length and slide are shared by the blocks, which therefore differ just in their start: 0, 0.1
 * and 0.2.
 */
const LENGTH = 0.55;
const SLIDE = 18;

interface HeroCopyProps {
  readonly title: string;
  readonly logoUrl?: string | undefined;
  readonly isLogoPending: boolean;
  readonly metaParts: readonly string[];
  /**
   * Left undefined, the line of facts has no star.
   */
  readonly rating?: number | undefined;
  /**
   * When empty, its block is left out altogether; otherwise it gets three lines at most.
   */
  readonly overview: string;
}

/** What is said of a title over its picture. */
export function HeroCopy(props: HeroCopyProps) {
  const { title, logoUrl, isLogoPending, metaParts, rating, overview } = props;
  return (
    <div className={styles.copy}>
      <StaggeredReveal start={0} length={LENGTH} slide={SLIDE}>
        <TitleLogo
          {...{ title, logoUrl, isLogoPending }}
          maxHeight={96}
          maxWidth={460}
          maxLines={2}
        />
      </StaggeredReveal>
      <StaggeredReveal start={0.1} length={LENGTH} slide={SLIDE}>
        <HeroMetaLine metaParts={metaParts} rating={rating} />
      </StaggeredReveal>
      {overview && (
        <StaggeredReveal start={0.2} length={LENGTH} slide={SLIDE} className={styles.overview}>
          <FittingLines text={overview} maxLines={3} />
        </StaggeredReveal>
      )}
    </div>
  );
}
