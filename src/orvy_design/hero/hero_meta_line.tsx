/*
 * Joins facts, rating and tags into one list and draws it with dots between the entries. Screen
 * readers get the same list as a single label, while the drawn pieces are hidden from them.
 */
import star from '@material-symbols/svg-400/rounded/star-fill.svg';
import type { CSSProperties } from 'react';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { formatOneDecimal } from '../../core/texts/format_one_decimal.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { Icon } from '../icons/icon.tsx';
import styles from './hero.module.css';

interface HeroMetaLineProps {
  readonly metaParts: readonly string[];
  readonly rating?: number | undefined;
  readonly tags?: readonly string[];
  /** Whatever doesn't fit on them is left out whole. */
  readonly maxLines?: 1 | 2;
}

/** "Movie · 2021 · ★ 7.2": what is to be known of a title at a glance. */
export function HeroMetaLine({ metaParts, rating, tags = [], maxLines = 2 }: HeroMetaLineProps) {
  const locale = useProvider(uiLocaleProvider);
  // Blank entries are dropped here, as they would leave a dot with nothing beside it.
  const words = (texts: readonly string[]) => texts.map((text) => text.trim()).filter(Boolean);
  const [facts, labels] = [words(metaParts), words(tags)];
  // Compared with undefined, so a rating of 0 is still shown.
  const stars = rating === undefined ? [] : [formatOneDecimal(rating, locale)];
  // The rating comes right after the facts, so its index is `facts.length`: with "Movie" and
  // "2021" before it, the star goes to index 2.
  const all = [...facts, ...stars, ...labels];
  if (all.length === 0) return null;
  return (
    <div
      className={styles.meta}
      role="group"
      aria-label={all.join(', ')}
      style={{ '--lines': maxLines } as CSSProperties}
    >
      {all.map((text, index) => (
        <span key={index} className={styles.fact} aria-hidden>
          {index > 0 && <span className={styles.dot} />}
          {index === facts.length && stars.length > 0 && (
            <span className={styles.star}>
              <Icon image={star} size={16} />
            </span>
          )}
          <span className={styles.word}>{text}</span>
        </span>
      ))}
    </div>
  );
}
