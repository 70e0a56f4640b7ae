import {
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useMemo,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import styles from './long_list.module.css';
import { rowOffsetsOf, rowsBetween } from './row_offsets.ts';
import { savedScrollOffsets } from './saved_scroll_offsets.ts';
import { useRowMoves } from './use_row_moves.ts';

/** Drawn above and below what is in sight, in logical pixels. */
const MARGIN = 480;
/** The rows are chosen anew when the list has moved so far. */
const STEP = MARGIN / 2;

interface LongListProps<Item> {
  readonly items: readonly Item[];
  readonly keyOf: (item: Item) => string;
  /** In logical pixels. The same function until some height changes. */
  readonly heightOf: (item: Item) => number;
  /** The item that is the first one in sight when the list opens. */
  readonly firstIndex?: number;
  /** Has the list open where people left the last one with the same key. */
  readonly memoryKey?: string;
  /** Room after the last row, as CSS `padding`. */
  readonly endPadding?: string;
  readonly children: (item: Item) => ReactNode;
}

/**
 * Thousands of rows whose heights are known: only those around what is in sight are there. It fills
 * its box. With a remote, up and down stay inside.
 */
export function LongList<Item>(props: LongListProps<Item>) {
  const { items, keyOf, heightOf, firstIndex = 0, memoryKey, endPadding, children } = props;
  const offsets = useMemo(() => rowOffsetsOf(items.map(heightOf)), [items, heightOf]);
  const scroller = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(savedOffset(memoryKey) ?? offsets[firstIndex] ?? 0);
  const keepPlace = useOpeningPlace({ scroller, offsets, firstIndex, memoryKey });
  const rows = rowsBetween(offsets, top - MARGIN, top + window.innerHeight + MARGIN);

  const follow = () => {
    const { scrollTop = 0 } = scroller.current ?? {};
    if (Math.abs(scrollTop - top) >= STEP) setTop(scrollTop);
  };
  useRowMoves(scroller, (row) => {
    if (row >= 0 && row < items.length) flushSync(() => setTop(offsets[row] ?? 0));
  });
  useWindowResize(() => setTop(scroller.current?.scrollTop ?? 0));
  return (
    <div
      ref={scroller}
      className={styles.scroller}
      style={{ paddingBottom: endPadding }}
      onScroll={() => {
        follow();
        keepPlace();
      }}
      // Who takes something from the list knows where it was.
      onClickCapture={() => keepPlace({ isTouched: true })}
    >
      <div className={styles.rows} style={{ height: offsets.at(-1) }}>
        {items.slice(rows.first, rows.end).map((item, index) => {
          const row = rows.first + index;
          const [start = 0, end = 0] = offsets.slice(row, row + 2);
          return (
            <div
              key={keyOf(item)}
              data-row={row}
              className={styles.row}
              style={{ top: start, height: end - start }}
            >
              <DrawnItem item={item} draw={children} />
            </div>
          );
        })}
      </div>
    </div>
  );
}

interface DrawnItemProps<Item> {
  readonly item: Item;
  readonly draw: (item: Item) => ReactNode;
}

/** Not drawn anew because the list has moved. */
function DrawnItem<Item>({ item, draw }: DrawnItemProps<Item>) {
  return useMemo(() => draw(item), [item, draw]);
}

interface OpeningPlace {
  readonly scroller: RefObject<HTMLElement | null>;
  readonly offsets: readonly number[];
  readonly firstIndex: number;
  readonly memoryKey: string | undefined;
}

/** Opens the list at its place, and keeps it there while rows above change their heights. The answer remembers where people brought it. */
function useOpeningPlace({ scroller, offsets, firstIndex, memoryKey }: OpeningPlace) {
  const [opening] = useState(firstIndex);
  /** None once people have scrolled. */
  const placedAt = useRef<number | undefined>(0);
  useLayoutEffect(() => {
    const element = scroller.current;
    if (!element || element.scrollTop !== placedAt.current) return;
    element.scrollTo({ top: savedOffset(memoryKey) ?? offsets[opening] });
    placedAt.current = element.scrollTop;
  }, [scroller, offsets, opening, memoryKey]);
  return ({ isTouched = false } = {}): void => {
    const { scrollTop = 0 } = scroller.current ?? {};
    if (scrollTop === placedAt.current && !isTouched) return;
    placedAt.current = undefined;
    if (memoryKey !== undefined) savedScrollOffsets.set(memoryKey, scrollTop);
  };
}

function savedOffset(memoryKey: string | undefined): number | undefined {
  return memoryKey === undefined ? undefined : savedScrollOffsets.get(memoryKey);
}

function useWindowResize(onResize: () => void): void {
  const latest = useRef(onResize);
  useEffect(() => {
    latest.current = onResize;
  });
  useEffect(() => {
    const resize = () => latest.current();
    window.addEventListener('resize', resize);
    return () => window.removeEventListener('resize', resize);
  }, []);
}
