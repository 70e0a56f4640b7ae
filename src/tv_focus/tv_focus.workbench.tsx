/*
 * Shows focusable elements side by side in the workbench: one that grows and takes the focus at
 * the start, one that the focus doesn't brighten, a pill, and one that can also be tapped. The
 * last is a `TvTappable`, so the layout context decides whether it is drawn as a focusable or as a
 * button.
 */
import type { CSSProperties } from 'react';
import type { WorkbenchItem } from '../workbench/workbench_item.ts';
import { TvFocusable } from './tv_focusable.tsx';
import { TvTappable } from './tv_tappable.tsx';

/**
 * A `TapArea` without `onTap` is disabled, so the example needs an action even if it does nothing.
 */
const doNothing = () => {};

export const items: readonly WorkbenchItem[] = [
  {
    name: 'Focusable elements',
    render: () => (
      <div style={{ display: 'flex', gap: 24, padding: 24, alignItems: 'flex-start' }}>
        <TvFocusable region="tv-page" borderRadius={14} focusScale={1.08} autofocus>
          <Picture width={160} height={90} />
        </TvFocusable>
        <TvFocusable region="tv-page" borderRadius={14} tint={false}>
          <Picture width={160} height={90} />
        </TvFocusable>
        <TvFocusable region="tv-page" borderRadius={999}>
          <div style={{ padding: '12px 24px', background: 'var(--brand-red)' }}>Pill</div>
        </TvFocusable>
        <div>
          <TvTappable borderRadius={10} outerInset={4} onTap={doNothing}>
            <div style={{ padding: '6px 8px' }}>To press anywhere</div>
          </TvTappable>
        </div>
      </div>
    ),
  },
];

function Picture(size: Pick<CSSProperties, 'width' | 'height'>) {
  return <div style={{ ...size, background: 'linear-gradient(160deg, #3a5a80, #18202f)' }} />;
}
