/*
 * Chooses the key that gets the focus on an arrow press: the nearest one in that direction or, at
 * the end of a row, the one at its other end.
 */
import { nearestTowards, type FocusNode } from '../../../tv_focus/regions/focus_node.ts';
import type { FocusTraversalPolicy } from '../../../tv_focus/regions/focus_traversal_policy.ts';
import { axisOf, type Direction } from '../../../tv_focus/regions/geometry.ts';

/** Moves between the keys, and from the end of a row to its beginning. */
export class KeyboardTraversalPolicy implements FocusTraversalPolicy {
  constructor(private readonly findKeys: () => readonly FocusNode[]) {}

  /**
   * The keys are looked up anew for each move. False means that nothing was focused, as when going
   * up from the top row.
   */
  move(from: FocusNode, direction: Direction): boolean {
    const keys = this.findKeys();
    const target = nearestTowards(direction, from, keys) ?? otherEnd(from, direction, keys);
    target?.focus();
    return target !== undefined;
  }
}

function otherEnd(
  from: FocusNode,
  direction: Direction,
  keys: readonly FocusNode[],
): FocusNode | undefined {
  if (axisOf(direction) === 'vertical') return undefined;
  // Keys form a row when their tops are exactly equal, so all keys of a row must be aligned at the
  // top. Right takes the first in the order of findKeys, left the last.
  const top = from.measure()?.top;
  const row = keys.filter((key) => key.measure()?.top === top);
  return row.at(direction === 'right' ? 0 : -1);
}
