import type { ReactNode } from 'react';

export function PageGuard({ children }: { children: ReactNode }) {
  return children;
}
