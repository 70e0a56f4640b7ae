import { focusedNode, usableNodes } from '../elements/element_focus_node.ts';
import type { ElementFocusNode } from '../elements/element_focus_node.ts';
import type { RowFocusTraversalPolicy } from './row_focus_traversal_policy.ts';

const rows = new WeakMap<Element, RowFocusTraversalPolicy>();

/** One stop of Tab: a single element, or a whole row. */
interface FocusStop {
  readonly row?: RowFocusTraversalPolicy;
  readonly nodes: readonly ElementFocusNode[];
}

/** Makes what lies inside the element a single stop. */
export function markRow(element: Element, policy: RowFocusTraversalPolicy): () => void {
  rows.set(element, policy);
  return () => rows.delete(element);
}

export function rowAround(element: Element | null): RowFocusTraversalPolicy | undefined {
  for (let around = element; around; around = around.parentElement) {
    const row = rows.get(around);
    if (row) return row;
  }
  return undefined;
}

/** The next stop after the one with the focus, or the one before it; the ends are neighbours. */
export function findStop(step: 1 | -1): FocusStop | undefined {
  const current = focusedNode();
  const stops = findStops();
  const index = stops.findIndex(({ nodes }) => nodes.some((node) => node === current));
  return index < 0 ? undefined : stops.at((index + step) % stops.length);
}

export function enterStop({ row, nodes }: FocusStop): void {
  if (row) {
    row.enter(nodes);
    return;
  }
  nodes[0]?.focus();
  nodes[0]?.show();
}

function findStops(): readonly FocusStop[] {
  const stops = new Map<object, { row?: RowFocusTraversalPolicy; nodes: ElementFocusNode[] }>();
  for (const node of usableNodes()) {
    const row = rowAround(node.element);
    const key = row ?? node;
    const stop = stops.get(key) ?? { row, nodes: [] };
    stop.nodes.push(node);
    stops.set(key, stop);
  }
  return [...stops.values()];
}
