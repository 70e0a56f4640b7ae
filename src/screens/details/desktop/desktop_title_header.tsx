/*
 * Passes the shell's header height on to the stylesheet as a custom property.
 */
import type { CSSProperties, ReactNode } from 'react';
import { useDesktopShell } from '../../../orvy_design/shells/desktop_shell_scope.ts';
import styles from './desktop_details.module.css';

/** Lies at the foot of the page's picture. */
export function DesktopTitleHeader({ children }: { children: ReactNode }) {
  // Outside a desktop shell this is 0, which still becomes a valid length, "0px".
  const headerHeight = useDesktopShell()?.headerHeight ?? 0;
  const size = { '--header-height': `${headerHeight}px` } as CSSProperties;
  return (
    <header className={styles.header} style={size}>
      {children}
    </header>
  );
}
