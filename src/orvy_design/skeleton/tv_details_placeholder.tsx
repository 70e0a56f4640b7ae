/*
 * Draws a fixed picture of a title page, a hero of five bars above a titled rail of cards, with no
 * state and no data of its own.
 */
import { radii } from '../theme/app_theme.ts';
import { SkeletonBlock } from './skeleton_block.tsx';
import styles from './tv_details_placeholder.module.css';

/**
 * Eight cards of 300 ask for 2400 pixels before any gaps, more than a row 1920 pixels wide can
 * hold.
 */
const CARD_COUNT = 8;

/** The page of a title on a TV while it loads. */
export function TvDetailsPlaceholder() {
  return (
    <div className={styles.page}>
      <div className={styles.hero}>
        <SkeletonBlock width={380} height={52} gap={12} />
        <SkeletonBlock width={260} height={16} gap={12} />
        <SkeletonBlock width={620} height={14} gap={8} />
        <SkeletonBlock width={540} height={14} gap={24} />
        <SkeletonBlock width={230} height={52} cornerRadius={radii.pill} />
      </div>
      <div className={styles.rail}>
        <div className={styles.title}>
          <SkeletonBlock width={160} height={22} />
        </div>
        <div className={styles.cards}>
          {Array.from({ length: CARD_COUNT }, (_, index) => (
            <SkeletonBlock key={index} width={300} height={169} />
          ))}
        </div>
      </div>
    </div>
  );
}
