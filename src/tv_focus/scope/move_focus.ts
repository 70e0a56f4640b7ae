import { focusedNode } from '../elements/element_focus_node.ts';
import type { FocusTraversalPolicy } from '../regions/focus_traversal_policy.ts';
import type { Direction } from '../regions/geometry.ts';
import { RegionFocusTraversalPolicy } from '../regions/region_focus_traversal_policy.ts';

const policies = new WeakMap<Element, FocusTraversalPolicy>();
const plainPolicy = new RegionFocusTraversalPolicy(undefined, undefined);

/** Lets the policy decide about all moves that start inside the element. */
export function governMoves(element: Element, policy: FocusTraversalPolicy): () => void {
  policies.set(element, policy);
  return () => {
    if (policies.get(element) === policy) policies.delete(element);
  };
}

/** Moves the focus as an arrow key does; false when it stays. */
export function moveFocus(direction: Direction): boolean {
  const node = focusedNode();
  return node !== undefined && policyAround(node.element).move(node, direction);
}

function policyAround(element: Element | null): FocusTraversalPolicy {
  for (let around = element; around; around = around.parentElement) {
    const policy = policies.get(around);
    if (policy) return policy;
  }
  return plainPolicy;
}
