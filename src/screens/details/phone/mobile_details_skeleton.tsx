/*
 * Holds the place of a title's content while it loads, following its order: the button, three
 * lines of text, a heading and a row of portraits.
 */
import { SkeletonBox } from '../../../orvy_design/skeleton/skeleton_box.tsx';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import styles from './phone.module.css';

/**
 * Only the number of entries counts; the values serve as keys.
 */
const CIRCLES = [0, 1, 2, 3, 4, 5];

export function MobileDetailsSkeleton() {
  // One element can be placed twice, since React elements are immutable descriptions.
  const line = <SkeletonBox height={12} cornerRadius={radii.input} />;
  return (
    <div className={styles.skeleton}>
      <SkeletonBox height={52} cornerRadius={radii.pill} />
      <div className={styles.skeletonLines}>
        {line}
        {line}
        <SkeletonBox width={220} height={12} cornerRadius={radii.input} />
      </div>
      <SkeletonBox width={120} height={18} cornerRadius={radii.input} />
      <div className={styles.skeletonCast}>
        {CIRCLES.map((index) => (
          <SkeletonBox key={index} width={56} height={56} shape="circle" />
        ))}
      </div>
    </div>
  );
}
