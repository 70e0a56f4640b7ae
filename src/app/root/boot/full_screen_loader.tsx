import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import styles from './boot_gate_content.module.css';

/** Comes into sight only when there is really something to wait for. */
export function FullScreenLoader() {
  return (
    <div className={styles.loader}>
      <BrandLoader size="xl" />
    </div>
  );
}
