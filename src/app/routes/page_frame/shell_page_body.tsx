import type { CSSProperties, ReactNode } from 'react';
import { BottomInsetScope } from '../../../orvy_design/shells/bottom_inset_scope.tsx';
import {
  type MobileShellInsets,
  useMobileShell,
} from '../../../orvy_design/shells/mobile_shell_scope.ts';
import styles from './page_frame.module.css';

interface ShellPageBodyProps {
  /** The root of a tab scrolls on under the phone's bar; other pages end above it. */
  readonly inShellTab: boolean;
  /** Whether the page begins below the phone's header, or reaches up to the status area. */
  readonly tallTopInset: boolean;
  readonly children: ReactNode;
}

/** Keeps a page clear of what the phone's shell lays over it; elsewhere it changes nothing. */
export function ShellPageBody({ inShellTab, tallTopInset, children }: ShellPageBodyProps) {
  const shell = useMobileShell();
  return (
    <div className={styles.frame} style={shell && insetsOf(shell, inShellTab, tallTopInset)}>
      <BottomInsetScope inset={inShellTab ? (shell?.bottomInset ?? 0) : 0}>
        {children}
      </BottomInsetScope>
    </div>
  );
}

/** `--safe-top` and `--safe-bottom` tell the page what of its own edges is still covered. */
function insetsOf(
  { topInset, safeTop, bottomInset }: MobileShellInsets,
  inShellTab: boolean,
  tallTopInset: boolean,
): CSSProperties {
  return {
    paddingTop: tallTopInset ? topInset : safeTop,
    paddingBottom: inShellTab ? 0 : bottomInset,
    '--safe-top': '0px',
    ...(inShellTab && { '--safe-bottom': `${bottomInset}px` }),
  } as CSSProperties;
}
