import { createContext, useContext } from 'react';

export interface DesktopShell {
  /** 0 while it shows no header. */
  readonly headerHeight: number;
}

export const DesktopShellScope = createContext<DesktopShell | undefined>(undefined);

/** None outside of the desktop's shell. */
export function useDesktopShell(): DesktopShell | undefined {
  return useContext(DesktopShellScope);
}
