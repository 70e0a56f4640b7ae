import type { FocusHistory } from './focus_history.ts';
import { nearestAlong, nearestTowards } from './focus_node.ts';
import type { FocusNode } from './focus_node.ts';
import type { FocusRegionRegistry } from './focus_region_registry.ts';
import { findRuleTarget } from './focus_traversal_policy.ts';
import type { FocusTraversalPolicy } from './focus_traversal_policy.ts';
import { axisOf, liesTowards, overlap } from './geometry.ts';
import type { Direction, Rectangle } from './geometry.ts';
import { RegionFocusTraversalPolicy } from './region_focus_traversal_policy.ts';

/** Prefers the same row or column, and leaves a region only where a rule says so. */
export class ShellRegionTraversalPolicy implements FocusTraversalPolicy {
  private readonly elsewhere: RegionFocusTraversalPolicy;

  constructor(
    private readonly registry: FocusRegionRegistry | undefined,
    private readonly history: FocusHistory | undefined,
  ) {
    this.elsewhere = new RegionFocusTraversalPolicy(registry, history);
  }

  move(from: FocusNode, direction: Direction): boolean {
    const region = this.registry?.regionOf(from);
    if (!this.registry || region === undefined) return this.elsewhere.move(from, direction);
    const target =
      findInRegion(from, direction, this.registry.focusableNodes(region)) ??
      findRuleTarget(this.registry, this.history, region, direction);
    target?.focus();
    return target !== undefined;
  }
}

/** The end of a row or a list is its end: what lies beside it is no way on. */
function findInRegion(
  from: FocusNode,
  direction: Direction,
  candidates: readonly FocusNode[],
): FocusNode | undefined {
  const next = nearestAlong(direction, from, candidates);
  if (next) return next;
  const around = from.scrollableAround(axisOf(direction));
  const box = around?.measure();
  const beyond = candidates.filter((node) => {
    // Those were asked just now.
    if (around?.contains(node)) return false;
    // Rows are entered from above and below.
    if (axisOf(direction) === 'horizontal' && node.scrollableAround('horizontal')) return false;
    const rectangle = node.measure();
    if (!rectangle || (box && !liesTowards(direction, box, rectangle))) return false;
    return !isScrolledAway(node, rectangle, from);
  });
  return nearestTowards(direction, from, beyond);
}

/** Another list hides it, wherever it seems to be. */
function isScrolledAway(node: FocusNode, rectangle: Rectangle, from: FocusNode): boolean {
  const list = node.scrollableAround('vertical');
  return list !== undefined && !list.contains(from) && !overlap(list.measure(), rectangle);
}
