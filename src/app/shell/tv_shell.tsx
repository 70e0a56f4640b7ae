import type { ReactNode } from 'react';

/** The shell of a TV. */
export function TvShell({ children }: { children: ReactNode }) {
  return children;
}
