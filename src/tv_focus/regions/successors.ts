import type { FocusNode } from './focus_node.ts';
import { centerOf } from './geometry.ts';
import type { Rectangle } from './geometry.ts';

/** Who may take over from an element that was last seen at the rectangle, the nearest first. */
export function findSuccessors(
  last: Rectangle,
  candidates: readonly FocusNode[],
): readonly FocusNode[] {
  return candidates
    .flatMap((node) => {
      const rectangle = node.measure();
      return rectangle ? [{ node, distance: distanceBetween(last, rectangle) }] : [];
    })
    .toSorted((a, b) => a.distance - b.distance)
    .map(({ node }) => node);
}

function distanceBetween(last: Rectangle, candidate: Rectangle): number {
  const from = centerOf(last);
  const to = centerOf(candidate);
  const down = to.y - from.y;
  // Of two equally near, the one below is where the eye goes on.
  return (to.x - from.x) ** 2 + down ** 2 - (down > 0 ? 1 : 0);
}
