import type { ReactNode } from 'react';
import { SCROLL_TOP_ANCHOR } from './reveal/reveal.ts';

/** Keeps the top of a page in sight as long as the focus is on its first screenful. */
export function TvScrollTopAnchor({ children }: { children: ReactNode }) {
  return (
    <div {...{ [SCROLL_TOP_ANCHOR]: '' }} style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
