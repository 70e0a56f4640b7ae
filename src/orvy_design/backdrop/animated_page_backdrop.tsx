import type { ReactNode } from 'react';
import { AmbientBlobs } from './ambient_blobs.tsx';
import styles from './brand_backdrop.module.css';

const background = 'linear-gradient(#17100e, #120c0b, #0c0908)';

interface AnimatedPageBackdropProps {
  /** How strong the light is, 0 to 2. */
  readonly intensity?: number;
  readonly children: ReactNode;
}

/** Soft light that moves behind a full-screen page. */
export function AnimatedPageBackdrop({ intensity = 1, children }: AnimatedPageBackdropProps) {
  return (
    <div className={styles.backdrop} style={{ background }}>
      <AmbientBlobs intensity={Math.min(Math.max(intensity, 0), 2)} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
