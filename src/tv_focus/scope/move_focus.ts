import { focusedNode } from '../elements/element_focus_node.ts';
import type { FocusTraversalPolicy } from '../regions/focus_traversal_policy.ts';
import type { Direction } from '../regions/geometry.ts';
import { RegionFocusTraversalPolicy } from '../regions/region_focus_traversal_policy.ts';

/** As long as a page takes to scroll to what has the focus. */
const SCROLL_MS = 300;

const policies = new WeakMap<Element, FocusTraversalPolicy>();
const plainPolicy = new RegionFocusTraversalPolicy(undefined, undefined);
let lastMove = -Infinity;

/** Lets the policy decide about all moves that start inside the element. */
export function governMoves(element: Element, policy: FocusTraversalPolicy): () => void {
  policies.set(element, policy);
  return () => {
    if (policies.get(element) === policy) policies.delete(element);
  };
}

/** Moves the focus as an arrow key does; false when it stays. */
export function moveFocus(direction: Direction, isHeld = false): boolean {
  const node = focusedNode();
  const hasMoved = node !== undefined && policyAround(node.element).move(node, direction);
  const now = performance.now();
  // The page would come too late, and the focus run ahead out of sight.
  if (hasMoved && (isHeld || now - lastMove < SCROLL_MS)) focusedNode()?.show();
  lastMove = now;
  return hasMoved;
}

function policyAround(element: Element | null): FocusTraversalPolicy {
  for (let around = element; around; around = around.parentElement) {
    const policy = policies.get(around);
    if (policy) return policy;
  }
  return plainPolicy;
}
