import { SkeletonBox } from '../../orvy_design/skeleton/skeleton_box.tsx';
import styles from './search_page.module.css';

const CARDS = Array.from({ length: 4 }, (_, index) => index);

/** Stands for results that are still looked for. */
export function SearchResultsLoading() {
  return (
    <div aria-busy>
      <div className={styles.bars}>
        <SkeletonBox width={240} height={28} cornerRadius={8} />
        <SkeletonBox width={120} height={20} cornerRadius={8} />
      </div>
      <div className={styles.cards}>
        {CARDS.map((index) => (
          <div key={index} className={styles.loadingCard}>
            <SkeletonBox cornerRadius={16} />
          </div>
        ))}
      </div>
    </div>
  );
}
