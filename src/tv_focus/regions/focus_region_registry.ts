import type { FocusNode } from './focus_node.ts';
import { tvNavigationRules } from './region_navigation.ts';

/** A preferred target of a region. */
interface RegionEntryPoint {
  readonly node: FocusNode;
  /** Higher wins. */
  readonly priority: number;
}

interface Registration {
  readonly isEntryPoint?: boolean;
  readonly priority?: number;
}

/** Knows which elements live in which region, and where each region is best entered. */
export class FocusRegionRegistry {
  private readonly members = new Map<string, Set<FocusNode>>();
  private readonly entryPoints = new Map<string, readonly RegionEntryPoint[]>();
  private readonly regions = new Map<FocusNode, string>();

  constructor(readonly rules = tvNavigationRules) {}

  /** Replaces what was registered for the node before. */
  register(region: string, node: FocusNode, registration: Registration = {}): void {
    const { isEntryPoint = false, priority = 0 } = registration;
    if (this.regions.get(node) !== region) this.unregister(node);
    this.regions.set(node, region);
    const members = this.members.get(region) ?? new Set();
    this.members.set(region, members.add(node));

    const known = this.entryPoints.get(region) ?? [];
    const place = known.findIndex((entry) => entry.node === node);
    const entry = isEntryPoint ? [{ node, priority }] : [];
    // Of equals the one that was preferred last stays in front.
    const entries = place < 0 ? [...known, ...entry] : known.toSpliced(place, 1, ...entry);
    this.entryPoints.set(
      region,
      entries.toSorted((a, b) => b.priority - a.priority),
    );
  }

  unregister(node: FocusNode): void {
    const region = this.regions.get(node);
    if (region === undefined) return;
    this.regions.delete(node);
    this.members.get(region)?.delete(node);
    const entries = this.entryPoints.get(region) ?? [];
    this.entryPoints.set(
      region,
      entries.filter((entry) => entry.node !== node),
    );
  }

  regionOf(node: FocusNode): string | undefined {
    return this.regions.get(node);
  }

  /** Those that take the focus, in the order of their registration. */
  focusableNodes(region: string): readonly FocusNode[] {
    this.sweep();
    return [...(this.members.get(region) ?? [])];
  }

  /** Where the region is entered: its best usable entry point, or else its first element. */
  bestNode(region: string): FocusNode | undefined {
    const entry = this.entryPoints.get(region)?.find(({ node }) => node.isUsable);
    return entry?.node ?? this.focusableNodes(region).find((node) => node.isUsable);
  }

  /** Forgets the nodes that will never take the focus again. */
  sweep(): void {
    for (const node of this.regions.keys()) {
      if (!node.canTakeFocus) this.unregister(node);
    }
  }
}
