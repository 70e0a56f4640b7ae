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

interface PlacedEntry extends FocusEntry {
  readonly row: string | undefined;
  /** Which one of its row it was. */
  readonly place: number;
}

/** The elements that had the focus. Answers with the newest that fits and could have it again. */
export class FocusHistory {
  private entries: readonly PlacedEntry[] = [];

  record(entry: FocusEntry): void {
    const { node } = entry;
    if (this.entries.at(-1)?.node === node) return;
    const { row } = node;
    const place = row === undefined ? -1 : rowOf({ ...entry, row }, node.all()).indexOf(node);
    this.entries = [...this.entries, { ...entry, row, place }].slice(-CAPACITY);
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

  /** Who takes the place of one that is gone, in its own row. */
  heirOf(node: FocusNode): FocusNode | undefined {
    const entry = this.entries.findLast((one) => one.node === node);
    return entry && findHeir(entry, node.all());
  }

  private findLast(fits: (entry: FocusEntry) => boolean): FocusNode | undefined {
    let present: readonly FocusNode[] | undefined;
    for (const entry of this.entries.filter(fits).toReversed()) {
      const { node } = entry;
      if (node.isUsable) return node;
      // What is only covered waits for its page.
      if (node.canTakeFocus) continue;
      present ??= node.all();
      const heir = findHeir(entry, present);
      if (heir) return heir;
    }
    return undefined;
  }
}

/** A card may have been built anew, elsewhere in its row; else its neighbour has moved up. */
function findHeir(entry: PlacedEntry, present: readonly FocusNode[]): FocusNode | undefined {
  const { node, row, place } = entry;
  const others = rowOf(entry, present);
  const isAnew = ({ label }: FocusNode) => label !== undefined && label === node.label;
  const anew = others.find((other) => isAnew(other) && other.isUsable);
  if (anew || row === undefined) return anew;
  const cards = others.filter((other) => other.isUsable);
  return cards[place] ?? cards.at(-1);
}

/** A page that is opened again begins anew. */
function rowOf(
  { row, sharesPage }: Pick<PlacedEntry, 'row' | 'sharesPage'>,
  present: readonly FocusNode[],
): readonly FocusNode[] {
  return present.filter((other) => sharesPage?.(other) && other.row === row);
}
