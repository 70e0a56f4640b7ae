import type { ReactNode } from 'react';

/** Gives the title of the row below it another colour. */
export function RowAccentTheme(props: { accent: string | undefined; children: ReactNode }) {
  return <div style={{ color: props.accent }}>{props.children}</div>;
}
