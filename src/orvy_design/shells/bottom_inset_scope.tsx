import type { CSSProperties, ReactNode } from 'react';

const PROPERTY = '--bottom-inset';

/** Tells the views inside how much of the page's foot a bar covers, in logical pixels. */
export function BottomInsetScope({ inset, children }: { inset: number; children: ReactNode }) {
  return (
    <div style={{ display: 'contents', [PROPERTY]: `${inset}px` } as CSSProperties}>{children}</div>
  );
}

/** 0 where no bar covers anything. Styles read `var(--bottom-inset, 0px)`. */
export function bottomInsetAround(element: Element): number {
  return Number.parseFloat(getComputedStyle(element).getPropertyValue(PROPERTY)) || 0;
}
