/*
 * Centres on one large brand loader, with no props and no state.
 */
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import styles from './tv_search_page.module.css';

export function TvSearchLoading() {
  return (
    <div className={styles.loading}>
      <BrandLoader size="lg" />
    </div>
  );
}
