import type { CSSProperties, ReactNode } from 'react';
import styles from './focus_highlight_frame.module.css';

/** Paints the focus ring around its child. The ring takes no room, so nothing moves when it comes. */
export function FocusHighlightFrame(props: {
  /** "by keyboard" follows the focus of what is inside. */
  isHighlighted: boolean | 'by keyboard';
  cornerRadius: number;
  /** Within the child's edge, for places that clip. */
  isInside?: boolean;
  className?: string;
  children: ReactNode;
}) {
  const { isHighlighted, cornerRadius, isInside = false, className = '', children } = props;
  return (
    <div
      className={`${styles.frame} ${className}`}
      data-highlighted={isHighlighted}
      data-inside={isInside}
      style={{ '--corner-radius': `${cornerRadius}px` } as CSSProperties}
    >
      {children}
    </div>
  );
}
