/*
 * Draws grey shapes where the phone's home will be: the featured title and three rows of posters.
 * The hero's shape is also used alone by the loaded home while its title is still on the way.
 */
import { SkeletonBlock } from '../../../orvy_design/skeleton/skeleton_block.tsx';
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { useHeroSize } from './hero_layout.ts';
import styles from './mobile_home.module.css';

/** A phone's home while nothing of it is there yet. */
export function MobileHomeSkeleton() {
  return (
    <div className={styles.loading}>
      <HeroSkeleton />
      {[0, 1, 2].map((index) => (
        <RailSkeleton key={index} />
      ))}
    </div>
  );
}

export function HeroSkeleton() {
  // Takes its height from the same hook as the real hero, so what is below stays put when the
  // title replaces it.
  const { height } = useHeroSize();
  return <SkeletonBox height={height} />;
}

function RailSkeleton() {
  return (
    <div>
      <SkeletonBlock width={150} height={18} cornerRadius={10} gap={12} />
      <div className={styles.posters}>
        {[0, 1, 2, 3, 4].map((index) => (
          <SkeletonBlock key={index} width={124} height={186} />
        ))}
      </div>
    </div>
  );
}
