import type { Layer } from './layer.ts';
import { instantKind } from './page.ts';
import type { Page, PageKind } from './page.ts';
import type { PageRoute, RouterState, ShellRoute } from './route.ts';

/** One stack, from the bottom up. */
export type Entries = readonly Entry[];
export type Entry = PageEntry | ShellEntry | LayerEntry;

export class PageEntry {
  readonly type = 'page';
  private built: Page | undefined;

  constructor(
    readonly state: RouterState,
    private readonly build: PageRoute['page'],
  ) {}

  get key(): string {
    return this.state.pageKey;
  }

  /** Built once for each state. */
  get page(): Page {
    return (this.built ??= this.build(this.state));
  }

  withKey(pageKey: string): PageEntry {
    return new PageEntry({ ...this.state, pageKey }, this.build);
  }
}

export interface ShellEntry {
  readonly type: 'shell';
  readonly key: string;
  readonly route: ShellRoute;
  readonly entries: Entries;
}

/** A dialog, sheet or menu; it belongs to the page below it. */
interface LayerEntry {
  readonly type: 'layer';
  readonly key: string;
  readonly layer: Layer;
}

export function kindOf(entry: Entry): PageKind {
  if (entry.type === 'page') return entry.page.kind;
  return entry.type === 'shell' ? (entry.route.kind ?? instantKind) : entry.layer.kind;
}

/** The state of the topmost page, shells looked into and layers looked through. */
export function topState(entries: Entries): RouterState | undefined {
  const top = entries.findLast((entry) => entry.type !== 'layer');
  return top?.type === 'shell' ? topState(top.entries) : top?.state;
}

export function findShell(entries: Entries, key: string): ShellEntry | undefined {
  for (const entry of entries) {
    if (entry.type !== 'shell') continue;
    const found = entry.key === key ? entry : findShell(entry.entries, key);
    if (found) return found;
  }
  return undefined;
}

/** The keys from the lowest stack to the innermost one of what lies on top of everything. */
export function topKeys(entries: Entries): readonly string[] {
  const top = entries.at(-1);
  if (!top) return [];
  return top.type === 'shell' ? [top.key, ...topKeys(top.entries)] : [top.key];
}

export function allKeys(entries: Entries): readonly string[] {
  return entries.flatMap((entry) =>
    entry.type === 'shell' ? [entry.key, ...allKeys(entry.entries)] : [entry.key],
  );
}
