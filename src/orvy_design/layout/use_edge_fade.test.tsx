/*
 * Gives a row of 200 px content of several widths, scrolls it and reads from its inline mask which
 * ends fade.
 */
import { expect, test } from 'vitest';
import { testRoot } from '../../platform/testing/test_root.ts';
import { useEdgeFade } from './use_edge_fade.ts';

const { render } = testRoot();

interface RowProps {
  readonly direction: 'row' | 'row-reverse';
  readonly itemWidth: number;
}

function Row({ direction, itemWidth }: RowProps) {
  const [row, follow] = useEdgeFade(1);
  return (
    <div
      ref={row}
      role="toolbar"
      onScroll={follow}
      style={{ display: 'flex', flexDirection: direction, width: 200, overflow: 'auto hidden' }}
    >
      <div style={{ flex: 'none', width: itemWidth, height: 20 }} />
    </div>
  );
}

/**
 * Tells the ends apart by the order in the mask: a min before a calc is the start, a calc before a
 * min the end.
 */
function fadingEnds(): string {
  const { maskImage } = document.querySelector<HTMLElement>('[role=toolbar]')!.style;
  const isAtStart = /min.+calc/.test(maskImage);
  const isAtEnd = /calc.+min/.test(maskImage);
  return [isAtStart && 'start', isAtEnd && 'end'].filter(Boolean).join(' and ');
}

// A reversed row begins at its right end with scrollLeft 0 and goes negative: 300 px in 200 end at
// -100. The last case ends at a fraction of a pixel, 100.8, and still must not fade at the left.
test.each<[RowProps['direction'], number, number, string]>([
  ['row', 200, 0, ''],
  ['row', 300, 0, 'end'],
  ['row', 300, 50, 'start and end'],
  ['row', 300, 100, 'start'],
  ['row-reverse', 300, 0, 'start'],
  ['row-reverse', 300, -100, 'end'],
  ['row-reverse', 300.8, -101, 'end'],
])(
  'a %s with %s px for 200, scrolled by %i, fades at its %s',
  async (direction, itemWidth, left, ends) => {
    render(<Row direction={direction} itemWidth={itemWidth} />);
    document.querySelector('[role=toolbar]')!.scrollLeft = left;
    await expect.poll(fadingEnds).toBe(ends);
  },
);
