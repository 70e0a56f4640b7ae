/*
 * Takes over the remote's moves inside a list whose rows may not all be in the document. Up and
 * down look for the row with the neighbouring `data-row` number and have it drawn first if it is
 * missing; left and right go on to the shell's own policy. The rows must carry `data-row` and hold
 * an element with a `tabindex`.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { focusNodeOf } from '../../tv_focus/elements/element_focus_node.ts';
import { ShellRegionTraversalPolicy } from '../../tv_focus/regions/shell_region_traversal_policy.ts';
import { governMoves } from '../../tv_focus/scope/move_focus.ts';
import { useTvFocusScopeData } from '../../tv_focus/scope/use_tv_focus_scope_data.ts';

const STEPS = { up: -1, down: 1 } as const;

/** Leads a remote from row to row, also to one that isn't drawn yet: `draw` has it drawn at once. */
export function useRowMoves(
  list: RefObject<HTMLElement | null>,
  draw: (row: number) => void,
): void {
  const { registry, history } = useTvFocusScopeData();
  // Keeps the newest `draw` within reach, so that a caller may pass a new function at each render
  // without the moves being governed anew.
  const latestDraw = useRef(draw);
  useEffect(() => {
    latestDraw.current = draw;
  });
  useEffect(() => {
    // What `governMoves` returns goes to React as the cleanup of this effect, so it runs before
    // the list is governed again and on unmount.
    if (!list.current || !registry) return undefined;
    const elsewhere = new ShellRegionTraversalPolicy(registry, history);
    return governMoves(list.current, {
      move(from, direction) {
        if (direction === 'left' || direction === 'right') return elsewhere.move(from, direction);
        const present = document.activeElement?.closest<HTMLElement>('[data-row]');
        // From row 4, down gives 5. At row 0, up gives −1, which no list draws: the search fails
        // twice and the move answers false.
        const row = Number(present?.dataset['row']) + STEPS[direction];
        const next = findTarget(list.current, row) ?? drawAndFind(row);
        if (next) focusNodeOf(next).focus();
        return next !== undefined;
      },
    });

    function drawAndFind(row: number): HTMLElement | undefined {
      // The row is looked up right after this call, so `draw` has to put it into the document
      // before it returns; a state update left for later would come too late.
      latestDraw.current(row);
      return findTarget(list.current, row);
    }
  }, [list, registry, history]);
}

function findTarget(list: HTMLElement | null, row: number): HTMLElement | undefined {
  // Takes the first match in the row. `null` becomes `undefined`, which `move` compares with to
  // tell whether it has moved.
  return list?.querySelector<HTMLElement>(`[data-row="${row}"] [tabindex]`) ?? undefined;
}
