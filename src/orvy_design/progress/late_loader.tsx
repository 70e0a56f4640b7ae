import { BrandLoader } from './brand_loader.tsx';
import type { BrandLoaderSize } from './brand_loader_size.ts';
import styles from './late_loader.module.css';

/** For what is mostly there at once: it fills its box, and shows only after a moment. */
export function LateLoader({ size }: { size: BrandLoaderSize }) {
  return (
    <div className={styles.loader}>
      <BrandLoader size={size} />
    </div>
  );
}
