import type { CSSProperties, ReactNode } from 'react';
import styles from './panels.module.css';

interface SurfacePanelProps {
  readonly padding: CSSProperties['padding'];
  readonly cornerRadius: number;
  /** Half transparent when left out. */
  readonly fill?: string;
  readonly children: ReactNode;
}

/** A panel over a page or a picture, as dialogs have it. */
export function SurfacePanel({ padding, cornerRadius, fill, children }: SurfacePanelProps) {
  return (
    <div
      className={styles.surface}
      style={{ padding, borderRadius: cornerRadius, background: fill }}
    >
      {children}
    </div>
  );
}
