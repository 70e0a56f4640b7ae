import type { ReactNode } from 'react';
import { useDesktopShell } from '../../../orvy_design/shells/desktop_shell_scope.ts';
import styles from './page_frame.module.css';

interface DesktopHeaderInsetProps {
  /** Whether the page reaches up under the header. */
  readonly underHeader: boolean;
  readonly children: ReactNode;
}

/** Has a page begin below the desktop's header. */
export function DesktopHeaderInset({ underHeader, children }: DesktopHeaderInsetProps) {
  const headerHeight = useDesktopShell()?.headerHeight ?? 0;
  return (
    <div className={styles.frame} style={{ paddingTop: underHeader ? 0 : headerHeight }}>
      {children}
    </div>
  );
}
