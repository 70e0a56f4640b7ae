import type { CSSProperties } from 'react';
import styles from './progress_circle.module.css';

interface ProgressCircleProps {
  readonly size: number;
  /** From 0 to 1; without it the circle turns. */
  readonly value?: number | undefined;
  /** Brand red when left out. */
  readonly color?: string;
}

/** How far something small is at work. */
export function ProgressCircle({ size, value, color }: ProgressCircleProps) {
  const isKnown = value !== undefined;
  const share = isKnown ? Math.min(Math.max(value, 0), 1) : undefined;
  return (
    <span
      role="progressbar"
      aria-valuenow={share}
      aria-valuemax={1}
      className={`${styles.circle} ${isKnown ? styles.filled : styles.turning}`}
      style={{ width: size, height: size, '--color': color, '--share': share } as CSSProperties}
    />
  );
}
