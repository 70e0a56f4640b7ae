/*
 * Picks one picture out of those that the pages register and tells listeners when the choice
 * changes. Registering, unregistering and each status change of a page's animation lead to the
 * same choice, whose result is kept in current.
 */
import type { ReactNode } from 'react';
import type { ReadableAnimation } from '../../platform/animation/animation.ts';

interface AmbientArt {
  /** The picture's address. */
  readonly key: string;
  readonly view: ReactNode;
}

interface TvAmbientEntry {
  /**
   * Undefined still counts as an entry: such a page on top leaves the background without a
   * picture.
   */
  readonly art: AmbientArt | undefined;
  readonly pageAnimation: ReadableAnimation | undefined;
  readonly stopListening: () => void;
}

/** Where pages on a TV say which picture's colours fill their background. */
export class TvAmbientRegistry {
  /** That of the topmost page which isn't leaving. */
  current: AmbientArt | undefined;
  /**
   * Ordered by first registration, the topmost page last; registering again keeps a page's place.
   */
  private readonly entries = new Map<object, TvAmbientEntry>();
  private readonly listeners = new Set<() => void>();

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  register(
    owner: object,
    url: string | undefined,
    view: ReactNode,
    pageAnimation: ReadableAnimation | undefined,
  ): void {
    // Drops the old listener first, or it would go on after its entry is replaced.
    this.entries.get(owner)?.stopListening();
    this.entries.set(owner, {
      art: url === undefined ? undefined : { key: url, view },
      pageAnimation,
      stopListening: pageAnimation?.listenToStatus(() => this.choose()) ?? (() => {}),
    });
    this.choose();
  }

  unregister(owner: object): void {
    this.entries.get(owner)?.stopListening();
    this.entries.delete(owner);
    this.choose();
  }

  /**
   * Takes the last page that is neither leaving nor gone; one without an animation counts as
   * present. Only keys are compared, so a new view under the current key is neither stored nor
   * announced.
   */
  private choose(): void {
    const top = [...this.entries.values()].findLast(
      ({ pageAnimation }) =>
        pageAnimation?.status !== 'reverse' && pageAnimation?.status !== 'dismissed',
    );
    if (top?.art?.key === this.current?.key) return;
    this.current = top?.art;
    for (const listener of this.listeners) listener();
  }
}
