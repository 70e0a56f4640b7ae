/*
 * Shows a large loader in the middle of nothing else, with a home anchor placed before it.
 */
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { HomeAnchor } from './home_anchor.tsx';
import styles from './tv_home.module.css';

export function TvHomeLoadingView() {
  return (
    <div className={styles.loading}>
      <HomeAnchor label="home:loading-anchor" />
      <BrandLoader size="xl" />
    </div>
  );
}
