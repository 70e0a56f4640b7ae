import { createContext, useContext } from 'react';

/** What the phone's header and bar cover of a page, in logical pixels. */
export interface MobileShellInsets {
  /** The status area and the header. */
  readonly topInset: number;
  /** The status area alone. */
  readonly safeTop: number;
  /** The bar, from the screen's bottom edge. */
  readonly bottomInset: number;
}

export const MobileShellScope = createContext<MobileShellInsets | undefined>(undefined);

/** None outside of the phone's shell. */
export function useMobileShell(): MobileShellInsets | undefined {
  return useContext(MobileShellScope);
}
