import type { MotionValue } from 'motion';
import { createContext, useContext } from 'react';

export interface DesktopShell {
  /** 0 while it shows no header. */
  readonly headerHeight: number;
  /** How far the page on top is scrolled: the header's background follows it. */
  readonly scrollOffset: MotionValue<number>;
}

export const DesktopShellScope = createContext<DesktopShell | undefined>(undefined);

/** None outside of the desktop's shell. */
export function useDesktopShell(): DesktopShell | undefined {
  return useContext(DesktopShellScope);
}
