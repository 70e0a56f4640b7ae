import type { CSSProperties, ReactNode } from 'react';
import styles from './hideable_shell_layer.module.css';

interface HideableShellLayerProps {
  readonly isHidden: boolean;
  readonly durationMs: number;
  /** How far down it slides to hide, as a share of its height; upwards when below 0. */
  readonly hiddenOffset: number;
  /** Says where it lies. */
  readonly className?: string;
  readonly children?: ReactNode;
}

/** Something of the shell that leaves while a page has the screen to itself. */
export function HideableShellLayer(props: HideableShellLayerProps) {
  const { isHidden, durationMs, hiddenOffset, className = '', children } = props;
  const style = {
    '--duration': `${durationMs}ms`,
    '--hidden-offset': `${hiddenOffset * 100}%`,
  } as CSSProperties;
  return (
    <div
      className={`${styles.layer} ${className}`}
      style={style}
      data-hidden={isHidden}
      inert={isHidden}
    >
      {children}
    </div>
  );
}
