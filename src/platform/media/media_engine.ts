import { HostError } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import type {
  MediaFailureCode,
  MediaHindrance,
  MediaLogLine,
  MediaNews,
  MediaOpening,
} from '../host/media.ts';
import type { PlainData } from '../host/plain_data.ts';
import { throwLater } from '../host/throw_later.ts';
import { stateFrom } from './engine_properties.ts';
import { findListed, withListed, type ListedSubtitles } from './listed_subtitles.ts';
import { idleMedia, type MediaState, type TrackKind } from './media_state.ts';

const TRACK_PROPERTIES: Readonly<Record<TrackKind, string>> = {
  video: 'vid',
  audio: 'aid',
  subtitle: 'sid',
};

interface MediaRequest extends Omit<MediaOpening, 'number' | 'choosesTracks'> {
  /** Asked for the engine's options once the tracks are known, before anything plays. */
  readonly chooseTracks?: ChooseTracks;
}

type ChooseTracks = () => Readonly<Record<string, string>>;

export interface MediaFailure {
  readonly code: MediaFailureCode;
  /** In the words of the engine; may hold the address, so clean it before it is kept or shown. */
  readonly reason: string;
}

/** Everything a listener can hear: each part of the state as it changes, and what just happens. */
export interface MediaChanges extends MediaState {
  readonly opening: number;
  readonly failure: MediaFailure;
  readonly log: MediaLogLine;
  readonly hindered: MediaHindrance;
}

type ChangeListener<Name extends keyof MediaChanges> = (
  value: MediaChanges[Name],
  opening: number,
) => void;

/** Done when all disposed players have let go of their streams: some accounts allow one at a time. */
let disposals: Promise<unknown> = Promise.resolve();

/** One player: it plays one film or channel at a time, and lasts until it is disposed. */
export class MediaEngine {
  /** The number of the newest opening; news of older ones are dropped. */
  opening = 0;
  state: MediaState = idleMedia;
  failure: MediaFailure | undefined;
  private properties: Record<string, PlainData> = {};
  private chooseTracks: ChooseTracks | undefined;
  private listed: readonly ListedSubtitles[] = [];
  private wantedSubtitles: string | undefined;
  private soughtEarly: number | undefined;
  private readonly player: Promise<number>;
  private playerNumber: number | undefined;
  private readonly listeners = new Map<keyof MediaChanges, Set<ChangeListener<never>>>();
  private readonly stopListening: () => void;
  private isDisposed = false;

  constructor(private readonly host: Pick<Host, 'media' | 'listen'>) {
    this.player = host.media.create();
    this.player.then(
      (number) => (this.playerNumber = number),
      () => undefined, // Whoever calls the player hears the error.
    );
    this.stopListening = host.listen('media', ({ player, opening, news }) => {
      if (player === this.playerNumber && opening === this.opening) this.hear(news);
    });
  }

  /** As it was last wanted, also when the engine was lost or ended. */
  get isPaused(): boolean {
    return this.properties.pause === true;
  }

  /** Ends when the engine has taken the address; what comes of it is told by the changes. */
  async open({ chooseTracks, ...request }: MediaRequest): Promise<void> {
    const number = this.begin();
    this.chooseTracks = chooseTracks;
    this.properties = { pause: request.paused ?? false };
    this.showProperties();
    try {
      const player = await this.running();
      await disposals;
      await this.host.media.open(player, {
        ...request,
        number,
        choosesTracks: chooseTracks !== undefined,
      });
    } catch (error) {
      if (this.isDisposed) throw error;
      if (number === this.opening) this.fail('ENGINE_FAILED', reasonOf(error));
    }
  }

  /** Ends the playback; the view turns black. */
  async stop(): Promise<void> {
    this.begin();
    this.show(idleMedia);
    await this.command('stop');
  }

  play(): Promise<void> {
    return this.setPaused(false);
  }

  pause(): Promise<void> {
    return this.setPaused(true);
  }

  /** Waits for a film that is just being opened. */
  async seek(positionMs: number): Promise<void> {
    if (typeof this.properties.seeking === 'boolean') {
      await this.command('seek', String(positionMs / 1000), 'absolute+exact');
    } else {
      this.soughtEarly = positionMs;
    }
  }

  /** From 0 to 100. */
  setVolume(volume: number): Promise<void> {
    return this.setProperty('volume', String(volume));
  }

  setSpeed(speed: number): Promise<void> {
    return this.setProperty('speed', String(speed));
  }

  /** How much of a film that has run dry is loaded before it goes on; until the next opening. */
  gather(seconds: number): Promise<void> {
    return this.command('set', 'cache-pause-wait', String(seconds));
  }

  /** Adds them to the tracks that can be selected, until the next opening. */
  offerSubtitles(listed: readonly ListedSubtitles[]): void {
    this.listed = listed;
    if (!this.failure) this.showProperties();
  }

  /** An id of the state's tracks, or "auto" or "no"; holds until the next opening. */
  async selectTrack(kind: TrackKind, id: string): Promise<void> {
    if (kind === 'subtitle') {
      this.wantedSubtitles = id;
      const listed = findListed(this.listed, id);
      if (listed) return this.selectListed(listed, id);
    }
    await this.command('set', TRACK_PROPERTIES[kind], id);
    if (kind === 'audio' && this.losesPlace) await this.command('seek', '0', 'relative+exact');
  }

  /** Hidden ones go on being loaded, so that they can show again at once; until the next opening. */
  showSubtitles(areShown: boolean): Promise<void> {
    return this.command('set', 'sub-visibility', areShown ? 'yes' : 'no');
  }

  /** What showed before stays until they are read. */
  private async selectListed(subtitles: ListedSubtitles, id: string): Promise<void> {
    const { opening } = this;
    const text = await subtitles.read();
    const isWanted = opening === this.opening && id === this.wantedSubtitles;
    if (text === undefined || !isWanted) return;
    // The engine knows again by its text what it has: with the id in it, no two are the same.
    await this.command('sub-add', `memory://${text}\n\nNOTE ${id}`, 'cached', id);
  }

  /**
   * Given another sound while it looks for its place, libmpv may look for ever. In a film of parts it goes on
   * where loading had got to, or stands still. A seek to the same place has it begin again there.
   */
  private get losesPlace(): boolean {
    const { duration, hasParts } = this.state;
    return duration > 0 && (hasParts || this.properties.seeking === true);
  }

  /** Holds for this and all later openings. */
  async setProperty(name: string, value: string): Promise<void> {
    await this.host.media.setProperty(await this.running(), name, value);
  }

  async getProperty(name: string): Promise<string | undefined> {
    return this.host.media.getProperty(await this.running(), name);
  }

  /** Where the pictures come from; another address after the engine was lost. */
  async pictures(): Promise<string> {
    return this.host.media.pictures(await this.running());
  }

  /** Ends an engine that no longer answers, with whatever it plays; the next opening starts another. */
  async restart(): Promise<void> {
    this.begin();
    this.show(idleMedia);
    await this.host.media.restart(await this.running());
  }

  listen<Name extends keyof MediaChanges>(name: Name, listener: ChangeListener<Name>): () => void {
    const own: ChangeListener<Name> = (value, opening) => listener(value, opening);
    const others = this.listeners.get(name) ?? new Set();
    this.listeners.set(name, others.add(own));
    return () => void others.delete(own);
  }

  async dispose(): Promise<void> {
    if (this.isDisposed) return;
    this.isDisposed = true;
    this.stopListening();
    this.listeners.clear();
    const ended = this.endPlayer();
    disposals = Promise.allSettled([disposals, ended]);
    await ended;
  }

  private async endPlayer(): Promise<void> {
    const player = await this.player.catch(() => undefined);
    if (player !== undefined) await this.host.media.dispose(player);
  }

  private async command(...words: string[]): Promise<void> {
    await this.host.media.command(await this.running(), words);
  }

  private running(): Promise<number> {
    if (this.isDisposed) throw new HostError('MEDIA_FAILED', '[Player] has been disposed');
    return this.player;
  }

  /** Noted at once, since after a failure the engine isn't heard. */
  private setPaused(isPaused: boolean): Promise<void> {
    this.properties = { ...this.properties, pause: isPaused };
    return this.command('set', 'pause', isPaused ? 'yes' : 'no');
  }

  private begin(): number {
    this.opening++;
    this.failure = undefined;
    this.properties = { pause: this.isPaused };
    this.soughtEarly = undefined;
    this.listed = [];
    this.tell('opening', this.opening);
    return this.opening;
  }

  private hear(news: MediaNews): void {
    switch (news.kind) {
      case 'property':
        this.hearProperty(news.name, news.value);
        break;
      case 'loaded':
        this.properties = { ...this.properties, ...news.properties };
        this.showProperties();
        this.beginToPlay();
        break;
      case 'log':
        this.tell('log', news);
        break;
      case 'hindered':
        this.tell('hindered', news.hindrance);
        break;
      case 'failed':
        this.fail(news.code, news.reason);
        break;
    }
  }

  /** At once, since the page is about to draw what has changed, and the film waits for the answer. */
  private beginToPlay(): void {
    const { opening, playerNumber, chooseTracks } = this;
    if (!chooseTracks || playerNumber === undefined) return;
    let options: Readonly<Record<string, string>> = {};
    try {
      options = chooseTracks();
    } catch (error) {
      // It plays all the same.
      throwLater(error);
    }
    // Only a lost engine refuses it, and that is told as a failure.
    this.host.media.chooseTracks(playerNumber, opening, options).catch(() => undefined);
  }

  private hearProperty(name: string, value: PlainData): void {
    // What was loaded before a stream broke off can be played again; other failures are final.
    if (this.failure && this.failure.code !== 'BROKEN_OFF') return;
    if (name === 'eof-reached' && value === false) this.failure = undefined;
    this.properties = { ...this.properties, [name]: value };
    this.showProperties();
    if (name === 'seeking' && value !== null) this.makeUpForSeek();
  }

  private makeUpForSeek(): void {
    const position = this.soughtEarly;
    if (position === undefined) return;
    this.soughtEarly = undefined;
    // Only a lost engine refuses it now, and that is told as a failure.
    this.seek(position).catch(() => undefined);
  }

  private fail(code: MediaFailureCode, reason: string): void {
    if (this.failure) return;
    const failure = { code, reason };
    this.failure = failure;
    this.show({ ...this.state, playing: false, buffering: false, seeking: false });
    // Whoever heard that it stands still may have opened something else.
    if (this.failure === failure) this.tell('failure', failure);
  }

  private showProperties(): void {
    const tracks = withListed(this.properties['track-list'], this.listed);
    const properties = { ...this.properties, 'track-list': tracks };
    this.show(stateFrom(properties, { hasFailed: this.failure !== undefined }));
  }

  private show(state: MediaState): void {
    const names = Object.keys(state) as (keyof MediaState)[];
    const changed = names.filter((name) => !isSame(this.state[name], state[name]));
    // What stays the same stays the same object, for those who compare.
    this.state = { ...this.state, ...pick(state, changed) };
    // Of what a listener has opened meanwhile the newer state holds.
    for (const name of changed) this.tell(name, this.state[name]);
  }

  private tell<Name extends keyof MediaChanges>(name: Name, value: MediaChanges[Name]): void {
    const listeners = this.listeners.get(name) as Set<ChangeListener<Name>> | undefined;
    for (const listener of listeners ?? []) {
      try {
        listener(value, this.opening);
      } catch (error) {
        // What changed is told once: the others must hear it too.
        throwLater(error);
      }
    }
  }
}

function reasonOf(error: unknown): string {
  return error instanceof Error ? error.message : String(error);
}

function pick(state: MediaState, names: readonly (keyof MediaState)[]): Partial<MediaState> {
  return Object.fromEntries(names.map((name) => [name, state[name]]));
}

function isSame(one: unknown, other: unknown): boolean {
  return one === other || JSON.stringify(one) === JSON.stringify(other);
}
