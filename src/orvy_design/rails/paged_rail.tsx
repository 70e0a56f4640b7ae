/*
 * Shows a titled row of cards that two arrows scroll by a page, with only a part of a long row
 * built at a time. PagedRail sets the sizes as CSS variables and chooses between the replacing
 * content and CardStrip. CardStrip takes the range to build from useGrowingRange, scrolls to the
 * starting card and passes the range's end to useArrows, which measures the strip after scrolling,
 * resizing or growth to tell which arrows have somewhere to go.
 */
import {
  Children,
  type CSSProperties,
  type ReactNode,
  useCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { animateScroll } from '../../tv_focus/reveal/animate_scroll.ts';
import { useGrowingRange } from '../cards/use_growing_count.ts';
import { RowFocusGroup } from '../focus/row_focus_group.tsx';
import { SCROLL_ROUNDING_PX } from '../layout/scroll_rounding.ts';
import { motionAwareDuration } from '../motion/motion_aware_duration.ts';
import styles from './paged_rail.module.css';
import { RailHeader } from './rail_header.tsx';
import { RailScrollArrow } from './rail_scroll_arrow.tsx';

/**
 * Less than a whole page, so 18% of what was visible stays in sight after a full turn.
 */
const PAGE_SHARE = 0.82;
const PAGE_MS = 520;
const PAGE_EASE = [0.645, 0.045, 0.355, 1] as const;

interface PagedRailProps {
  readonly title: string;
  readonly cards: readonly ReactNode[];
  readonly height: number;
  readonly gap: number;
  /** Left and right; also the width of the arrows. */
  readonly inset: number;
  readonly trailing?: ReactNode;
  readonly backLabel: string;
  readonly forwardLabel: string;
  /** The card that stands first at the beginning, in a row of cards of one width. */
  readonly begin?: { readonly index: number; readonly cardWidth: number };
  /** Another one begins a new list, scrolled to where it begins. */
  readonly listKey?: string | number;
  /** Shown in place of the cards. */
  readonly content?: ReactNode;
}

/**
 * With index 0 the starting place is 0 whatever the width, so no card width is needed.
 */
const AT_START = { index: 0, cardWidth: 0 };

/** A row of cards that the mouse turns like pages. */
export function PagedRail(props: PagedRailProps) {
  const { title, height, gap, inset, trailing, listKey, content } = props;
  const size = { '--height': `${height}px`, '--gap': `${gap}px`, '--inset': `${inset}px` };
  // A new listKey makes React mount a fresh CardStrip, which starts its range and scroll position
  // anew. Showing content unmounts the strip too, so its position is lost.
  return (
    <section style={size as CSSProperties}>
      <div className={styles.header}>
        <RailHeader title={title} trailing={trailing} />
      </div>
      {content ? (
        <div className={styles.content}>{content}</div>
      ) : (
        <CardStrip key={listKey} {...props} />
      )}
    </section>
  );
}

function CardStrip(props: PagedRailProps) {
  const { cards, gap, begin = AT_START } = props;
  // The refs go on the empty boxes at either side, each present only while cards are left out
  // there.
  const { from, to, start, end } = useGrowingRange(cards.length, begin.index);
  const [strip, canScroll, updateArrows] = useArrows(to);
  // Counts a gap after each card, and holds only when the cards share one width: 899 cards of 90
  // with gaps of 10 take 89900.
  const widthOf = (count: number) => count * (begin.cardWidth + gap);
  // Later the rail stays where people left it.
  const [firstPlace] = useState(() => widthOf(begin.index));
  // Runs before the first paint, so the row is not seen jumping from its beginning.
  useLayoutEffect(() => {
    strip.current?.scrollTo({ left: firstPlace });
  }, [strip, firstPlace]);

  const page = (direction: -1 | 1) => {
    const element = strip.current!;
    const max = element.scrollWidth - element.clientWidth;
    const target = element.scrollLeft + direction * PAGE_SHARE * element.clientWidth;
    const durationS = motionAwareDuration(PAGE_MS) / 1000;
    // Near an end the turn is cut short: from 820, a step of 820 with a max of 1500 stops at 1500.
    const within = Math.min(Math.max(target, 0), max);
    animateScroll(element, 'horizontal', within, { durationS, ease: PAGE_EASE });
  };
  // The box in front stands for the cards left out, which keeps the others at their true places.
  // It is one gap narrower because the strip adds a gap after it.
  return (
    <div className={styles.rail}>
      <RowFocusGroup>
        <div ref={strip} className={styles.strip} onScroll={updateArrows}>
          {from > 0 && <div ref={start} style={{ width: widthOf(from) - gap }} />}
          {Children.toArray(cards.slice(from, to))}
          {to < cards.length && <div ref={end} />}
        </div>
      </RowFocusGroup>
      <RailScrollArrow
        side="left"
        label={props.backLabel}
        canScroll={canScroll.back}
        onTap={() => page(-1)}
      />
      <RailScrollArrow
        side="right"
        label={props.forwardLabel}
        canScroll={canScroll.forward}
        onTap={() => page(1)}
      />
    </div>
  );
}

const NOWHERE = { back: false, forward: false };

/** Where a row can be scrolled to. */
function useArrows(count: number) {
  const strip = useRef<HTMLDivElement>(null);
  const [canScroll, setCanScroll] = useState(NOWHERE);
  // Stays the same function between renders, so the effects below do not run again without need.
  const update = useCallback(() => {
    const { scrollLeft, scrollWidth, clientWidth } = strip.current!;
    const back = scrollLeft > 1;
    // scrollLeft can be a fraction while the other two are rounded, so an exact comparison could
    // leave an arrow at the very end.
    const forward = scrollLeft < scrollWidth - clientWidth - SCROLL_ROUNDING_PX;
    // Returning the old object spares a render for scroll events that change neither arrow.
    setCanScroll((old) => (old.back === back && old.forward === forward ? old : { back, forward }));
  }, []);
  useLayoutEffect(() => {
    const sizes = new ResizeObserver(update);
    sizes.observe(strip.current!);
    return () => sizes.disconnect();
  }, [update]);
  // More cards make it longer, not larger.
  useLayoutEffect(update, [update, count]);
  return [strip, canScroll, update] as const;
}
