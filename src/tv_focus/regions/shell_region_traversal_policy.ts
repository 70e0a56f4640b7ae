import type { FocusHistory } from './focus_history.ts';
import { nearestTowards } from './focus_node.ts';
import type { FocusNode } from './focus_node.ts';
import type { FocusRegionRegistry } from './focus_region_registry.ts';
import { findRuleTarget } from './focus_traversal_policy.ts';
import type { FocusTraversalPolicy } from './focus_traversal_policy.ts';
import { axisOf } from './geometry.ts';
import type { Direction } from './geometry.ts';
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

function findInRegion(
  from: FocusNode,
  direction: Direction,
  candidates: readonly FocusNode[],
): FocusNode | undefined {
  const scrollable = from.scrollableAround(axisOf(direction));
  const beside = scrollable ? candidates.filter((node) => scrollable.contains(node)) : [];
  // What other rows have scrolled away must not stand between a row's first card and the rail.
  const elsewhere = () => (direction === 'left' ? candidates.filter(isOnScreen) : candidates);
  return nearestTowards(direction, from, beside) ?? nearestTowards(direction, from, elsewhere());
}

function isOnScreen(node: FocusNode): boolean {
  return (node.measure()?.left ?? 0) >= 0;
}
