import type { ReactNode } from 'react';
import { useDesktopShell } from './desktop_shell_scope.ts';

interface DesktopHeaderInsetProps {
  /** Whether the page reaches up under the header. */
  readonly underHeader: boolean;
  readonly children: ReactNode;
}

/** Has a page begin below the desktop's header. */
export function DesktopHeaderInset({ underHeader, children }: DesktopHeaderInsetProps) {
  const headerHeight = useDesktopShell()?.headerHeight ?? 0;
  return (
    <div
      style={{ position: 'relative', height: '100%', paddingTop: underHeader ? 0 : headerHeight }}
    >
      {children}
    </div>
  );
}
