/*
 * Turns an arrow key into a move of the focus by a chain of searches, where the first hit ends the
 * chain. The last one takes in all that `from.all()` gives, so it can cross into another region
 * where no rule leads. The shell's policy hands over to this one when an element has no region.
 */
import type { FocusHistory } from './focus_history.ts';
import { nearestTowards } from './focus_node.ts';
import type { FocusNode } from './focus_node.ts';
import type { FocusRegionRegistry } from './focus_region_registry.ts';
import { findRuleTarget } from './focus_traversal_policy.ts';
import type { FocusTraversalPolicy } from './focus_traversal_policy.ts';
import type { Direction } from './geometry.ts';

/** Stays in the region while it can, then follows its rules, and else takes whatever is near. */
export class RegionFocusTraversalPolicy implements FocusTraversalPolicy {
  constructor(
    private readonly registry: FocusRegionRegistry | undefined,
    private readonly history: FocusHistory | undefined,
  ) {}

  move(from: FocusNode, direction: Direction): boolean {
    const target =
      this.findByRegion(from, direction) ?? nearestTowards(direction, from, from.all());
    target?.focus();
    target?.show();
    return target !== undefined;
  }

  /**
   * Undefined sends `move` on to its wider search, also when a rule fits but its region has no
   * usable element.
   */
  private findByRegion(from: FocusNode, direction: Direction): FocusNode | undefined {
    const region = this.registry?.regionOf(from);
    if (!this.registry || region === undefined) return undefined;
    return (
      nearestTowards(direction, from, this.registry.focusableNodes(region)) ??
      findRuleTarget(this.registry, this.history, region, direction)
    );
  }
}
