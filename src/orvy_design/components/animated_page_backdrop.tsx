import type { ReactNode } from 'react';
import { AmbientBlobs } from '../brand/ambient_blobs.tsx';
import styles from './animated_page_backdrop.module.css';

export interface AnimatedPageBackdropProps {
  /** How strong the light is, 0 to 2. */
  readonly intensity?: number;
  readonly children: ReactNode;
}

/** Soft light that moves behind a full-screen page. */
export function AnimatedPageBackdrop({ intensity = 1, children }: AnimatedPageBackdropProps) {
  return (
    <div className={styles.backdrop}>
      <AmbientBlobs intensity={Math.min(Math.max(intensity, 0), 2)} />
      <div className={styles.content}>{children}</div>
    </div>
  );
}
