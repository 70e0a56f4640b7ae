import { motionValue } from 'motion';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';
import type { BackdropArt } from './backdrop_art.tsx';

let count = 0;

/** The art of one page. */
export class BackdropArtEntry {
  readonly id = ++count;
  art: BackdropArt | undefined;
  pageAnimation: ReadableAnimation | undefined;
  stopListening = () => {};
  /** How far the page has scrolled, in logical pixels: its art scrolls along. */
  readonly scrollOffset = motionValue(0);
  /** Whether the art came when its page already stood there, and hasn't been shown yet. */
  isInitial = false;

  markShown(): void {
    this.isInitial = false;
  }
}

interface ShownArt {
  /** The newest last. */
  readonly entries: readonly BackdropArtEntry[];
  /** Art of a page that may be opened next. */
  readonly preview: BackdropArt | undefined;
}

/** Where pages on a TV say what art lies behind them; the shell paints it. */
export class BackdropArtRegistry {
  state: ShownArt = { entries: [], preview: undefined };
  private readonly entries = new Map<object, BackdropArtEntry>();
  private preview: { readonly owner: object; readonly art: BackdropArt } | undefined;
  private readonly listeners = new Set<() => void>();

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Without art the backdrop stays plain while the page is on top. */
  register(
    owner: object,
    art: BackdropArt | undefined,
    pageAnimation: ReadableAnimation | undefined,
  ): void {
    const entry = this.entryOf(owner);
    const isSameAnimation = entry.pageAnimation === pageAnimation;
    if (!isSameAnimation) {
      entry.stopListening();
      entry.pageAnimation = pageAnimation;
      entry.stopListening = pageAnimation?.listenToStatus(() => this.publish()) ?? (() => {});
    }
    const isSameArt = entry.art?.key === art?.key && entry.art?.extent === art?.extent;
    if (isSameArt && isSameAnimation) return;
    if (!isSameArt) {
      const isSettled = !pageAnimation || pageAnimation.status === 'completed';
      const isNewest = [...this.entries.values()].at(-1) === entry;
      entry.isInitial = !entry.art && art !== undefined && isSettled && isNewest;
      entry.art = art;
    }
    this.publish();
  }

  setScrollOffset(owner: object, offset: number): void {
    this.entryOf(owner).scrollOffset.set(offset);
  }

  /** Has art ready that is likely to be shown next. */
  setPreview(owner: object, art: BackdropArt): void {
    if (this.preview?.owner === owner && this.preview.art.key === art.key) return;
    this.preview = { owner, art };
    this.publish();
  }

  unregister(owner: object): void {
    const entry = this.entries.get(owner);
    entry?.stopListening();
    this.entries.delete(owner);
    const isPreviewOwner = this.preview?.owner === owner;
    if (isPreviewOwner) this.preview = undefined;
    if (entry || isPreviewOwner) this.publish();
  }

  private entryOf(owner: object): BackdropArtEntry {
    const entry = this.entries.get(owner) ?? new BackdropArtEntry();
    this.entries.set(owner, entry);
    return entry;
  }

  private publish(): void {
    this.state = { entries: [...this.entries.values()], preview: this.preview?.art };
    for (const listener of this.listeners) listener();
  }
}
