import { focusedNode } from '../elements/element_focus_node.ts';
import { nearestAlong, nearestTowards } from '../regions/focus_node.ts';
import type { FocusTraversalPolicy } from '../regions/focus_traversal_policy.ts';
import type { Direction } from '../regions/geometry.ts';

/** As long as a page takes to scroll to what has the focus. */
const SCROLL_MS = 300;

const policies = new WeakMap<Element, FocusTraversalPolicy>();
/** What lies over the page is nearer than the next row, and only reached from the last one. */
const plainPolicy: FocusTraversalPolicy = {
  move(from, direction) {
    const nodes = from.all();
    const target = nearestAlong(direction, from, nodes) ?? nearestTowards(direction, from, nodes);
    target?.focus();
    target?.show();
    return target !== undefined;
  },
};
let lastMove = -Infinity;
/** What a held arrow belongs to: it was pressed there, or has led there. */
let holder: Element | null = null;

/** Lets the policy decide about all moves that start inside the element. */
export function governMoves(element: Element, policy: FocusTraversalPolicy): () => void {
  policies.set(element, policy);
  return () => {
    if (policies.get(element) === policy) policies.delete(element);
  };
}

/** For each new press of an arrow, before anybody acts on it. */
export function beginMove(): void {
  holder = document.activeElement;
}

/** Moves the focus as an arrow key does; false when it stays. */
export function moveFocus(direction: Direction, isHeld = false): boolean {
  // Something else has moved the focus: what it is on now was never meant.
  if (isHeld && document.activeElement !== holder) return false;
  const node = focusedNode();
  const hasMoved = node !== undefined && policyAround(node.element).move(node, direction);
  const now = performance.now();
  // The page would come too late, and the focus run ahead out of sight.
  if (hasMoved && (isHeld || now - lastMove < SCROLL_MS)) focusedNode()?.show();
  lastMove = now;
  holder = document.activeElement;
  return hasMoved;
}

function policyAround(element: Element | null): FocusTraversalPolicy {
  for (let around = element; around; around = around.parentElement) {
    const policy = policies.get(around);
    if (policy) return policy;
  }
  return plainPolicy;
}
