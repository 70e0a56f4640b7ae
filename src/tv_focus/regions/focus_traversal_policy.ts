import type { FocusHistory } from './focus_history.ts';
import type { FocusNode } from './focus_node.ts';
import type { FocusRegionRegistry } from './focus_region_registry.ts';
import type { Direction } from './geometry.ts';

/** Decides where an arrow key leads. */
export interface FocusTraversalPolicy {
  /** Moves the focus; false when it stays. */
  move(from: FocusNode, direction: Direction): boolean;
}

/** Where the first rule for leaving the region in this direction leads. */
export function findRuleTarget(
  registry: FocusRegionRegistry,
  history: FocusHistory | undefined,
  region: string,
  direction: Direction,
): FocusNode | undefined {
  const rule = registry.rules.find((one) => one.from === region && one.direction === direction);
  if (!rule || rule.strategy === 'geometric') return undefined;
  const remembered = rule.strategy === 'memory' ? history?.lastForRegion(rule.to) : undefined;
  return remembered ?? registry.bestNode(rule.to);
}
