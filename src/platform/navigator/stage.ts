/*
 * Turns the router's entries for one shell into a list of pages to draw, in which closed pages can
 * linger while they animate out. takeEntries matches new entries to mounted pages, marks the
 * vanished ones as leaving and starts the controllers. update then drops finished pages, links the
 * covering animations, rebuilds `pages` and calls the listeners. A page's status changes lead to
 * update again, which lets a leaving page finally go.
 */
import type { Entries, Entry } from './entries.ts';
import { MountedPage } from './mounted_page.ts';
import type { Router } from './router.ts';

export interface StagedPage {
  readonly page: MountedPage;
  readonly entry: Entry;
  /** Whether it is the one to be used. */
  readonly isTop: boolean;
  /** Whether it is only marked as out of reach, not inert. */
  readonly isMarked: boolean;
  readonly isPainted: boolean;
}

/** Plays how the pages of one stack come and go, and keeps the leaving ones until they are gone. */
export class Stage {
  pages: readonly StagedPage[] = [];
  private mounted: readonly MountedPage[] = [];
  private entries: Entries = [];
  private readonly listeners = new Set<() => void>();
  private isChanging = false;

  constructor(
    private readonly router: Router,
    private readonly shellKey: string | undefined,
  ) {
    this.takeEntries();
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    const stopListening = this.router.subscribe(this.takeEntries);
    // The constructor reads the entries without subscribing, so a change made since then would
    // otherwise be missed.
    this.takeEntries();
    return () => {
      this.listeners.delete(listener);
      stopListening();
    };
  };

  private readonly takeEntries = (): void => {
    // A shell that is on its way out keeps showing what it had.
    const entries = this.router.entriesOf(this.shellKey);
    if (!entries || entries === this.entries) return;
    const isFirst = this.mounted.length === 0;
    this.entries = entries;
    // Holds update back until the new list stands and its controllers are started; a status change
    // in between would publish a half-made state.
    this.isChanging = true;

    const old = this.mounted;
    const oldTop = old.findLast((page) => !page.isLeaving);
    const staying = entries.map((entry, index) => {
      // A page that is already leaving isn't taken back: if its key returns, a new page is
      // mounted.
      const known = old.find((page) => !page.isLeaving && page.entry.key === entry.key);
      if (known) known.entry = entry;
      return known ?? this.mount(entry, isFirst || index < entries.length - 1);
    });
    const top = staying.at(-1);
    if (top !== oldTop) oldTop?.rememberFocus();

    const gone = old.filter((page) => !page.isLeaving && !staying.includes(page));
    for (const page of gone) page.isLeaving = true;
    this.mounted = withLeaving(staying, old);
    // The topmost leaves visibly; below a page that comes in, all stay until it has.
    if (top && old.includes(top)) gone.at(-1)?.controller.reverse();
    // From [A] to [A, B, C] only C plays forward; B isn't last, so it was mounted with isShown
    // true.
    if (top && !old.includes(top) && !isFirst) top.controller.forward();

    this.isChanging = false;
    this.update();
  };

  private mount(entry: Entry, isShown: boolean): MountedPage {
    const page = new MountedPage(this.router, this.shellKey, entry, isShown);
    page.controller.listenToStatus(() => this.update());
    return page;
  }

  private update(): void {
    if (this.isChanging) return;
    // A leaving page stays while it reverses, or while a page that isn't leaving plays forward
    // above it. From [A, B, C] to [A], C reverses and B, which was never started, goes at once.
    this.mounted = this.mounted.filter((page, index) => {
      if (!page.isLeaving || page.controller.status === 'reverse') return true;
      const above = this.mounted.slice(index + 1);
      return above.some((one) => !one.isLeaving && one.controller.status === 'forward');
    });
    for (const [index, page] of this.mounted.entries()) {
      const above = this.mounted.slice(index + 1).filter(({ entry }) => entry.type !== 'layer');
      const moving = above.filter((one) => page.kind.movesUnder?.(one.kind) ?? true);
      page.covering.follow(moving.map((one) => one.controller));
    }
    const top = this.mounted.findLast((page) => !page.isLeaving);
    this.pages = this.mounted.map((page, index) => {
      const above = this.mounted.slice(index + 1);
      return {
        page,
        entry: page.entry,
        isTop: page === top,
        isMarked: above.some(({ kind, isLeaving }) => kind.onlyMarksBelow && !isLeaving),
        isPainted: !above.some(hidesAllBelow),
      };
    });
    for (const listener of this.listeners) listener();
  }
}

/**
 * A page still coming in isn't completed, so what lies below it goes on being painted.
 */
function hidesAllBelow(page: MountedPage): boolean {
  const isOpaque = page.kind.isOpaque ?? page.entry.type !== 'layer';
  return isOpaque && page.controller.status === 'completed';
}

/** Leaves every leaving page right above the one it lay on. */
function withLeaving(
  staying: readonly MountedPage[],
  old: readonly MountedPage[],
): readonly MountedPage[] {
  const result = [...staying];
  // Goes from the bottom up, so the page below is already in the result, staying or just inserted.
  // Old [A, B] with staying [A, C] gives [A, B, C]: B goes in at 1, under the newcomer.
  for (const [index, page] of old.entries()) {
    if (!page.isLeaving) continue;
    const below = old[index - 1];
    result.splice(below ? result.indexOf(below) + 1 : 0, 0, page);
  }
  return result;
}
