import type { FocusNode } from './focus_node.ts';

const CAPACITY = 80;

/** One element that had the focus. */
interface FocusEntry {
  readonly node: FocusNode;
  readonly region?: string;
  /** Path of the page around it; none outside of pages, as in the rail. */
  readonly route?: string;
  /** Whether another one is on the same page: that may outlive this one. */
  readonly sharesPage?: (other: FocusNode) => boolean;
}

/** The elements that had the focus. Answers with the newest that fits and could have it again. */
export class FocusHistory {
  private entries: readonly FocusEntry[] = [];

  record(entry: FocusEntry): void {
    if (this.entries.at(-1)?.node === entry.node) return;
    this.entries = [...this.entries, entry].slice(-CAPACITY);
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
    let present: readonly FocusNode[] | undefined;
    for (const { node, sharesPage } of this.entries.filter(fits).toReversed()) {
      if (node.isUsable) return node;
      if (node.canTakeFocus || node.label === undefined) continue;
      // A card that went may have been built anew, elsewhere in its row. A page that is opened again begins anew.
      present ??= node.all();
      const anew = present.find(
        (other) => other.label === node.label && sharesPage?.(other) && other.isUsable,
      );
      if (anew) return anew;
    }
    return undefined;
  }
}
