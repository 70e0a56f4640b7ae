export type Direction = 'up' | 'right' | 'down' | 'left';
export type Axis = 'horizontal' | 'vertical';

/** In logical pixels of the window, y growing downwards. */
export interface Rectangle {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** How far two elements may overlap and still count as one beyond the other. */
const TOLERANCE = 1;

export function axisOf(direction: Direction): Axis {
  return direction === 'left' || direction === 'right' ? 'horizontal' : 'vertical';
}

export function centerOf({ left, top, right, bottom }: Rectangle): Point {
  return { x: (left + right) / 2, y: (top + bottom) / 2 };
}

/** How hard it is to reach a rectangle by going in a direction; none when it doesn't lie there. */
export function distanceTowards(
  direction: Direction,
  from: Rectangle,
  to: Rectangle,
): number | undefined {
  if (!liesTowards(direction, from, to)) return undefined;
  const start = centerOf(from);
  const end = centerOf(to);
  const x = Math.abs(end.x - start.x);
  const y = Math.abs(end.y - start.y);
  // Rows are read along: leaving one sideways costs more than shifting between two of them.
  return axisOf(direction) === 'horizontal' ? x + 2 * y : y + 0.5 * x;
}

/** How hard it is at least to reach a card of a row. Since that scrolls, any of them may be in line. */
export function leastDistanceTowards(
  direction: Direction,
  from: Rectangle,
  row: Rectangle,
): number {
  const { y } = centerOf(from);
  if (direction === 'up') return row.top < from.top ? y - row.bottom : Infinity;
  if (direction === 'down') return row.bottom > from.bottom ? row.top - y : Infinity;
  return 0;
}

export function liesTowards(direction: Direction, from: Rectangle, to: Rectangle): boolean {
  const overlaps = {
    up: to.bottom - from.top,
    right: from.right - to.left,
    down: from.bottom - to.top,
    left: to.right - from.left,
  };
  return overlaps[direction] <= TOLERANCE;
}

export function overlap(a: Rectangle, b: Rectangle): boolean {
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}
