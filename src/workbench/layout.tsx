import type { ReactNode } from 'react';

/** Lays examples out below each other. */
export function Column({ children }: { children: ReactNode }) {
  return <div style={{ display: 'grid', gap: 24, padding: 24 }}>{children}</div>;
}

/** Lays examples out beside each other. */
export function Row({ children }: { children: ReactNode }) {
  return (
    <div style={{ display: 'flex', flexWrap: 'wrap', gap: 24, alignItems: 'center' }}>
      {children}
    </div>
  );
}
