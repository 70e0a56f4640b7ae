/*
 * Puts the extra-large brand loader in the loader style of the boot gate.
 */
import { BrandLoader } from '../../orvy_design/components/brand_loader.tsx';
import styles from './boot_gate_content.module.css';

export function FullScreenLoader() {
  return (
    <div className={styles.loader}>
      <BrandLoader size="xl" />
    </div>
  );
}
