import { SkeletonBox } from '../../orvy_design/skeleton/skeleton_box.tsx';
import styles from './search_page.module.css';

/** Enough for two rows of the widest page. */
const CARDS = Array.from({ length: 16 }, (_, index) => index);

/** Stands for results that are still looked for. */
export function SearchResultsLoading() {
  return (
    <div>
      <div className={styles.bars}>
        <SkeletonBox width={240} height={28} cornerRadius={8} />
        <SkeletonBox width={120} height={20} cornerRadius={8} />
      </div>
      <SearchTitlesLoading />
    </div>
  );
}

/** Stands for the films and series alone. */
export function SearchTitlesLoading() {
  return (
    <div className={styles.section} aria-busy>
      <div className={`${styles.cards} ${styles.loadingCards}`}>
        {CARDS.map((index) => (
          <div key={index} className={styles.loadingCard}>
            <SkeletonBox cornerRadius={16} />
          </div>
        ))}
      </div>
    </div>
  );
}
