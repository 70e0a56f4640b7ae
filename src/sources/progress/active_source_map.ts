/*
 * Holds the id of the source that the main player plays, in a map that has no entry while there is
 * none. Each change goes into a new map, so one that was handed out earlier stays as it was.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

export const PlaybackLeaseKind = enumeration('PlaybackLeaseKind', {
  playerMain: 'player_main',
});
export type PlaybackLeaseKind = ValueOf<typeof PlaybackLeaseKind>;

export type ActiveSourceMap = ReadonlyMap<PlaybackLeaseKind, string>;

/** Which source each player plays: work on that source waits meanwhile. */
export class ActiveSourceMapNotifier extends Notifier<ActiveSourceMap> {
  build(): ActiveSourceMap {
    return new Map();
  }

  setPlayerMainEntry(sourceId: string | undefined): void {
    // An empty id counts as none and ends the entry, just as undefined does.
    if (!sourceId) this.clearPlayerMainEntry();
    else if (this.state.get('playerMain') !== sourceId) {
      // Reached only for another id than the one that is held, so a repeated call assigns no
      // state.
      this.state = new Map(this.state).set('playerMain', sourceId);
    }
  }

  clearPlayerMainEntry(): void {
    if (!this.state.has('playerMain')) return;
    this.state = new Map([...this.state].filter(([kind]) => kind !== 'playerMain'));
  }
}

export const activeSourceMapProvider = notifierProvider(ActiveSourceMapNotifier);
