import { axisOf, distanceTowards, leastDistanceTowards } from './geometry.ts';
import type { Axis, Direction, Rectangle } from './geometry.ts';

/** An element that can have the focus, as the decisions about it see it. */
export interface FocusNode {
  readonly label?: string;
  /** Name of the row of cards that it is in. */
  readonly row?: string | undefined;
  /** Whether it takes the focus at all. A covered page's elements do: they wait for its return. */
  readonly canTakeFocus: boolean;
  /**
   * Whether it could have the focus right now: it is shown, and nothing covers its page. Takes long
   * to find out, so it is asked last.
   */
  readonly isUsable: boolean;
  /**
   * None while it isn't shown. Takes long for the first card of a row that is out of sight: the whole row is
   * laid out for it.
   */
  measure(): Rectangle | undefined;
  /** The box of the row of cards that it is in, which is known without them. */
  measureRow(): Rectangle | undefined;
  /** The innermost one around it that scrolls along the axis. */
  scrollableAround(axis: Axis): Scrollable | undefined;
  /** Everything that takes the focus, wherever it is, in reading order. */
  all(): readonly FocusNode[];
  focus(): void;
  /** Scrolls it into view at once. */
  show(): void;
}

export interface Scrollable {
  contains(node: FocusNode): boolean;
  measure(): Rectangle;
}

/** The usable one that is reached most easily in the direction; the first of equals. */
export function nearestTowards(
  direction: Direction,
  from: FocusNode,
  candidates: readonly FocusNode[],
): FocusNode | undefined {
  const start = from.measure();
  if (!start) return undefined;
  let nearest: FocusNode | undefined;
  let shortest = Infinity;
  for (const candidate of candidates) {
    if (candidate === from) continue;
    const row = candidate.measureRow();
    if (row && leastDistanceTowards(direction, start, row) >= shortest) continue;
    const rectangle = candidate.measure();
    const distance = rectangle && distanceTowards(direction, start, rectangle);
    if (distance === undefined || distance >= shortest || !candidate.isUsable) continue;
    nearest = candidate;
    shortest = distance;
  }
  return nearest;
}

/** The nearest of those that scroll together with it. */
export function nearestAlong(
  direction: Direction,
  from: FocusNode,
  candidates: readonly FocusNode[],
): FocusNode | undefined {
  const scrollable = from.scrollableAround(axisOf(direction));
  if (!scrollable) return undefined;
  const inside = candidates.filter((node) => scrollable.contains(node));
  return nearestTowards(direction, from, inside);
}
