/*
 * Holds what a live page shows while nothing plays and starts the channels that it plays. Opening
 * the page schedules a look for the last channel in the next frame; that channel, a picked one and
 * a retry all go through the same start, which runs one at a time. Each outcome is put into one
 * view object, and subscribers are told of the change. The open pages share a set, so that a
 * closing page ends its playback only when no other is left. Nothing reaches the view before the
 * page is opened or after it is closed.
 */
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { PlaybackConflictException } from '../../../core/errors/value_validation_errors.ts';
import { liveFullscreenProvider } from '../../../live/channels/live_fullscreen.ts';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { lastLiveChannel } from '../../../live/channels/live_start_channel.ts';
import type { LiveChannelSelection } from '../../../live/picker/live_channel_selection.ts';
import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { provider, type Reader } from '../../../platform/providers/providers.ts';
import { leavePlayback } from '../../../player/page/leave_playback.ts';
import { startLiveChannelPlayback } from '../start/live_starts.ts';

/**
 * The names are the same as the `kind` values of the union below; a new reason needs both, and a
 * decision in the panels that show it.
 */
export const LiveTheaterIdleKind = enumeration('LiveTheaterIdleKind', [
  'firstRun',
  'conflict',
  'stopped',
  'error',
]);
export type LiveTheaterIdleKind = ValueOf<typeof LiveTheaterIdleKind>;

/** Why nothing plays. */
export type LiveTheaterIdle =
  | { readonly kind: 'firstRun' }
  | { readonly kind: 'stopped' }
  | { readonly kind: 'conflict'; readonly error: PlaybackConflictException }
  | { readonly kind: 'error'; readonly error: unknown };

export interface LiveTheaterView {
  /** A channel is looked for or started. */
  readonly isBusy: boolean;
  /** Seen as soon as nothing plays. */
  readonly idle: LiveTheaterIdle;
}

interface TheaterOptions {
  /** Lets people choose their first channel; without it they see the channels anyway. */
  readonly openChannelPicker?: () => void;
}

/** The live pages that are open: another one may have opened while the last one closes. */
const openTheatersProvider = provider(() => new Set<LiveTheaterState>());

/** Decides what the live page of phones and desktops plays. */
export class LiveTheaterState {
  /**
   * Busy from the start, so that no invitation to choose flashes up in the frame before the last
   * channel is looked for.
   */
  view: LiveTheaterView = { isBusy: true, idle: { kind: 'firstRun' } };
  private wantsList = false;
  /**
   * The latest selection, kept after its start has ended so that a retry can repeat it. `pending`
   * holds one only until the running start is over.
   */
  private asked: LiveChannelSelection | undefined;
  private pending: LiveChannelSelection | undefined;
  private isStarting = false;
  private isMounted = false;
  /**
   * Stays true once set: the picker opens by itself at most once for this page.
   */
  private isPickerScheduled = false;
  private readonly listeners = new Set<() => void>();

  constructor(
    private readonly providers: Reader,
    private readonly options: TheaterOptions,
  ) {}

  /** The page is there. The answer ends it, and what it plays. */
  open(): () => void {
    const theaters = this.providers.read(openTheatersProvider).add(this);
    this.isMounted = true;
    const stopListening = this.providers.listen(currentPlaybackProvider, (present, previous) => {
      if (previous && !present) this.playbackEnded();
    });
    const dropResume = afterNextFrame(() => void this.resumeLastChannel());
    return () => {
      // Noted now, because by the time of the cleaning something else may play, and that has to go
      // on.
      const played = this.providers.read(currentPlaybackProvider);
      this.isMounted = false;
      theaters.delete(this);
      stopListening();
      dropResume();
      // Waits a frame so that a live page opening in the meantime is in the set by then and keeps
      // the playback.
      afterNextFrame(() => this.cleanUp(played));
    };
  }

  /** One start at a time; of those asked for meanwhile the last one follows. */
  async playChannel(selection: LiveChannelSelection): Promise<void> {
    this.asked = selection;
    this.show({ isBusy: true });
    if (this.isStarting) {
      // Replaces an earlier waiting selection. The caller's promise is fulfilled at once, long
      // before the channel plays.
      this.pending = selection;
      return;
    }
    this.isStarting = true;
    const { request, error } = await startLiveChannelPlayback(this.providers, selection);
    // Has to be reset before the pending selection is played: the nested call would otherwise only
    // park it again, and nothing would start it.
    this.isStarting = false;
    const { pending } = this;
    this.pending = undefined;
    // The page closed during the start, when its request was not yet known to the closing, so the
    // cleaning is done here. After a success on an open page 'stopped' is stored in advance, for
    // the moment when playback ends.
    if (!this.isMounted) this.cleanUp(request);
    else if (pending) await this.playChannel(pending);
    else if (error === undefined) this.show({ isBusy: false, idle: { kind: 'stopped' } });
    else this.show({ isBusy: false, idle: idleAfter(error) });
  }

  async resumeLastChannel(): Promise<void> {
    this.show({ isBusy: true });
    // A failed look counts as no last channel and leads to the first choice, not to an error.
    const channel = this.isPlaying
      ? undefined
      : await lastLiveChannel(this.providers).catch(() => undefined);
    if (!this.isMounted) return;
    // Asked again, since playback may have begun during the wait; the last channel must not
    // replace it.
    if (this.isPlaying) {
      this.show({ isBusy: false, idle: { kind: 'stopped' } });
    } else if (channel) {
      // Without a picker the channels are on the page anyway, so the player need not open a list
      // over the picture.
      this.wantsList = this.options.openChannelPicker !== undefined;
      await this.playChannel({ channel });
    } else {
      this.show({ isBusy: false, idle: { kind: 'firstRun' } });
      this.scheduleAutoPicker();
    }
  }

  /** Once more what was asked for last. */
  retry(): void {
    void (this.asked ? this.playChannel(this.asked) : this.resumeLastChannel());
  }

  /**
   * An arrow function in a field keeps `this` when it is handed on by itself, as subscription
   * hooks do.
   */
  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /** Has the next player open its list of channels by itself. */
  get opensList(): boolean {
    return this.wantsList && !this.isSearching;
  }

  /** The list would lie over what was found. */
  private get isSearching(): boolean {
    return this.providers.read(liveSearchQueryProvider).trim() !== '';
  }

  private get isPlaying(): boolean {
    return this.providers.read(currentPlaybackProvider) !== undefined;
  }

  private scheduleAutoPicker(): void {
    if (this.isPickerScheduled) return;
    this.isPickerScheduled = true;
    afterNextFrame(() => {
      if (this.isMounted && !this.isSearching) this.options.openChannelPicker?.();
    });
  }

  private playbackEnded(): void {
    this.wantsList = false;
    // 'firstRun' stays as it is; a conflict or an error gives way to 'stopped'. `isBusy` is left
    // alone because a start may be running.
    if (this.view.idle.kind !== 'firstRun') this.show({ idle: { kind: 'stopped' } });
  }

  /** Ends what only this page showed. */
  private cleanUp(played: PlaybackRequest | undefined): void {
    // The closed page has already taken itself out of the set, so whatever remains is another
    // page, which now owns the playback and the fullscreen state.
    if (this.providers.read(openTheatersProvider).size > 0) return;
    this.providers.read(liveFullscreenProvider.notifier).set(false);
    const current = this.providers.read(currentPlaybackProvider);
    // Compared by identity: a film or a newer request is not what this page played and is left
    // running.
    if (current?.isLive && current === played) leavePlayback(this.providers);
  }

  private show(changes: Partial<LiveTheaterView>): void {
    if (!this.isMounted) return;
    // A new object for each change, with the fields not named carried over: `{ isBusy: true }`
    // keeps the last idle reason.
    this.view = { ...this.view, ...changes };
    for (const listener of this.listeners) listener();
  }
}

function idleAfter(error: unknown): LiveTheaterIdle {
  if (error instanceof PlaybackConflictException) return { kind: 'conflict', error };
  return { kind: 'error', error };
}
