import styles from './clamped_text.module.css';
import fitted from './fitted_text.module.css';
import type { FitRule } from './text_fitter.ts';
import { useTextFit } from './use_text_fit.ts';

const endOfLine =
  (line: number): FitRule<number> =>
  (text, width, ruler) =>
    ruler.endOfLine(text, width, line);
const RULES = { 1: endOfLine(1), 2: endOfLine(2), 3: endOfLine(3) };

/**
 * For large letters on close lines. What comes after the last line isn't painted, or its heads would show among the
 * feet of that one.
 */
export function ClampedText({ text, maxLines }: { text: string; maxLines: 1 | 2 | 3 }) {
  const [ruler, end] = useTextFit(text, RULES[maxLines], '');
  return (
    <span className={styles.text}>
      <span ref={ruler} className={fitted.ruler} />
      <span className={styles.lines} style={{ WebkitLineClamp: maxLines }}>
        {text.slice(0, end)}
        {end !== undefined && <span className={styles.rest}>{text.slice(end)}</span>}
      </span>
    </span>
  );
}
