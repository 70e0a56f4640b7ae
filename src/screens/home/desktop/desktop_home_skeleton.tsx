/*
 * Draws placeholder blocks in the shape of the desktop home: the lines and buttons of a hero, a
 * row heading and a row of posters. It uses the stylesheet of the real home, so both share their
 * class names and the --inset variable. The hero part also stands alone, for a home whose hero has
 * no titles yet.
 */
import type { CSSProperties } from 'react';
import { useDesktopSideInset } from '../../../orvy_design/shells/desktop/use_desktop_side_inset.ts';
import { SkeletonBlock } from '../../../orvy_design/skeleton/skeleton_block.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import styles from './desktop_home.module.css';

/** More than a window is wide. */
const CARD_COUNT = 12;

/** A desktop's home while nothing of it is there yet. */
export function HomeLoadingSkeleton() {
  const inset = useDesktopSideInset();
  // Twelve cards of 176 pixels come to 2112 before any gaps.
  return (
    <div className={styles.view} style={{ '--inset': `${inset}px` } as CSSProperties}>
      <HeroSkeleton />
      <div className={styles.rowTitle}>
        <SkeletonBlock width={200} height={22} gap={18} />
      </div>
      <div className={styles.cards}>
        {Array.from({ length: CARD_COUNT }, (_, index) => (
          <SkeletonBlock key={index} width={176} height={264} cornerRadius={12} />
        ))}
      </div>
    </div>
  );
}

/**
 * Sets no --inset of its own; both places that draw it do so inside a view element that has set
 * it.
 */
export function HeroSkeleton() {
  return (
    <div className={`${styles.hero} ${styles.heroLines}`}>
      <SkeletonBlock width={220} height={14} gap={18} />
      <SkeletonBlock width={420} height={64} gap={18} />
      <SkeletonBlock width={260} height={16} gap={14} />
      <SkeletonBlock width={560} height={16} gap={8} />
      <SkeletonBlock width={480} height={16} gap={26} />
      <div className={styles.buttons}>
        <SkeletonBlock width={150} height={48} cornerRadius={radii.pill} />
        <SkeletonBlock width={48} height={48} cornerRadius={radii.pill} />
      </div>
    </div>
  );
}
