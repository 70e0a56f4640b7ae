import type { FocusNode } from './focus_node.ts';

const CAPACITY = 80;

/** One element that had the focus. */
interface FocusEntry {
  readonly node: FocusNode;
  readonly region?: string;
  /** Path of the page around it; none outside of pages, as in the rail. */
  readonly route?: string;
}

/** The elements that had the focus. Answers with the newest that fits and could have it again. */
export class FocusHistory {
  private entries: readonly FocusEntry[] = [];

  record(entry: FocusEntry): void {
    const alive = this.entries.filter(({ node }) => node.canTakeFocus);
    if (alive.at(-1)?.node === entry.node) return;
    this.entries = [...alive, entry].slice(-CAPACITY);
  }

  last(): FocusNode | undefined {
    return this.findLast(() => true);
  }

  lastForRoute(path: string): FocusNode | undefined {
    return this.findLast(({ route }) => route === path);
  }

  lastForRegion(region: string): FocusNode | undefined {
    return this.findLast((entry) => entry.region === region);
  }

  private findLast(fits: (entry: FocusEntry) => boolean): FocusNode | undefined {
    return this.entries.findLast((entry) => entry.node.isUsable && fits(entry))?.node;
  }
}
