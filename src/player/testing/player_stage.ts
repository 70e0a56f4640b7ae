/*
 * Builds a real player scaffold over a pretended host, so that tests can play the engine's part.
 * What the player asks of the host is recorded in openings, commands and the mocks; what the
 * engine says goes the other way, through news to the listener the player has registered. The
 * player starts within the constructor, and the methods that play the engine let pending work
 * settle before and after they speak.
 */
import { vi } from 'vitest';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { Address } from '../../platform/address/address.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import type { HostEvents } from '../../platform/host/events.ts';
import type { Host } from '../../platform/host/host.ts';
import type {
  MediaFailureCode,
  MediaHindrance,
  MediaLogLine,
  MediaOpening,
} from '../../platform/host/media.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { WindowEvent } from '../../platform/host/window.ts';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import { PlayerScaffoldState } from '../scaffold/player_scaffold_state.ts';

type Settle = () => Promise<void>;

/**
 * The name serves as path, title and candidate id, so that a test can tell requests apart by one
 * word. The changes come last and win over these defaults.
 */
export function requestFor(name: string, changes: Partial<PlaybackRequest> = {}): PlaybackRequest {
  return {
    url: Address.parse(`http://partner.test/${name}`)!,
    title: name,
    isLive: false,
    protocol: 'progressive',
    headers: {},
    episodes: [],
    candidateId: name,
    sourceId: 'source',
    startHeld: false,
    ...changes,
  };
}

/**
 * A channel has no candidate id here unless the changes give one.
 */
export const channelFor = (name: string, changes: Partial<PlaybackRequest> = {}): PlaybackRequest =>
  requestFor(name, { isLive: true, protocol: 'mpegTs', candidateId: undefined, ...changes });

/** A player whose engine says what the test says, in a time that passes when the test says so. */
export class PlayerStage {
  readonly time = new FakeTime();
  readonly openings: MediaOpening[] = [];
  readonly commands: string[] = [];
  /**
   * The options last handed to chooseTracks. They stay until the next call, and load returns them.
   */
  private choice: Readonly<Record<string, string>> | undefined;
  /** What the engine answers to questions; a promise that never ends is an engine that hangs. */
  readonly properties: Record<string, string | Promise<never>> = { 'hwdec-current': 'vaapi-copy' };
  readonly restart = vi.fn<() => Promise<void>>(async () => undefined);
  /** None when nobody answers. */
  httpStatus: number | undefined = 200;
  /**
   * Read at each question, so a test can change the network while the player runs.
   */
  networks: readonly NetworkKind[] = ['wifi'];
  readonly window = {
    keepScreenOn: vi.fn<Host['window']['keepScreenOn']>(async () => undefined),
    isFullScreen: vi.fn<Host['window']['isFullScreen']>(async () => false),
    setFullScreen: vi.fn<Host['window']['setFullScreen']>(async () => undefined),
  };
  readonly reports = {
    onExit: vi.fn<PlayerInputs['onExit']>(),
    onHeartbeat: vi.fn<PlayerInputs['onHeartbeat']>(async () => undefined),
    onProgress: vi.fn<PlayerInputs['onProgress']>(),
    onPaused: vi.fn<PlayerInputs['onPaused']>(),
    onPlayingChanged: vi.fn<PlayerInputs['onPlayingChanged']>(),
    onFailure: vi.fn<PlayerInputs['onFailure']>(),
    onBackgroundChanged: vi.fn<PlayerInputs['onBackgroundChanged']>(),
    onVideoFitChanged: vi.fn<PlayerInputs['onVideoFitChanged']>(),
    onRest: vi.fn<PlayerInputs['onRest']>(),
    onRequestChanged: vi.fn<PlayerInputs['onRequestChanged']>(async () => undefined),
    onLiveChannelSwitched: vi.fn<PlayerInputs['onLiveChannelSwitched']>(),
    showMessage: vi.fn<PlayerInputs['showMessage']>(),
  };
  readonly player: PlayerScaffoldState;
  /**
   * One listener for each kind of event: a later one of the same name takes the earlier one's
   * place.
   */
  private readonly hears: { [Name in keyof HostEvents]?: (event: HostEvents[Name]) => void } = {};

  /** With an engine given, that is real and so is the time. */
  constructor(
    request: PlaybackRequest,
    changes: Partial<PlayerInputs> = {},
    engine?: Pick<Host, 'media' | 'listen'> & Partial<Pick<Host, 'http'>>,
  ) {
    // The order of the spreads decides: mocks and defaults first, then the real engine's host and
    // time, and the test's own changes over all of them. A host among the changes replaces the
    // whole host, not just parts of it.
    this.player = new PlayerScaffoldState({
      ...this.reports,
      request,
      host: this.host(),
      layers: { showLayer: async () => undefined },
      surface: 'desktop',
      now: () => this.time.now,
      startTimer: this.time.startTimer,
      viewSize: () => ({ width: 1440, height: 900 }),
      interfaceLanguage: 'en',
      subtitleMode: 'uiOnForeignAudio',
      decoder: 'auto',
      videoFit: 'fit',
      autoplay: true,
      nextEpisodeTiming: 'end',
      nextEpisodeOffset: { value: 60, isPercent: false },
      embedded: false,
      openLivePickerOnStart: false,
      untriedStreams: () => [request.url],
      ...(engine && {
        host: { ...this.host(), ...engine },
        now: () => new Date(),
        // Like the pretended timer, it hands back a function that cancels it.
        startTimer: (delayMs, work) => {
          const timer = setTimeout(work, delayMs);
          return () => clearTimeout(timer);
        },
      }),
      ...changes,
    });
    // The test gets a player that has already begun, so what it wants different from the start
    // must be in the constructor's arguments.
    this.player.start();
  }

  /**
   * What was opened, in order and by the names given to requestFor.
   */
  get opened(): string[] {
    return this.openings.map(({ url }) => url.replace('http://partner.test/', ''));
  }

  /**
   * Lets no time pass, but gives work that is already due its turn.
   */
  readonly settle: Settle = () => this.time.pass(0);

  /** The engine tells its properties, in seconds where they are times. */
  async tell(properties: Readonly<Record<string, PlainData>>): Promise<void> {
    await this.settle();
    // Each property is news of its own, in the order the object lists them, with no settling in
    // between.
    for (const [name, value] of Object.entries(properties)) {
      this.news({ kind: 'property', name, value });
    }
    await this.settle();
  }

  /** The engine knows what the film holds, and asks for its options to play it with. */
  async load(
    properties: Readonly<Record<string, PlainData>>,
  ): Promise<Readonly<Record<string, string>> | undefined> {
    await this.settle();
    this.news({ kind: 'loaded', properties });
    await this.settle();
    return this.choice;
  }

  /** The opening ends in a picture. */
  async play({ at = 0.1, duration = 600 }: { at?: number; duration?: number } = {}): Promise<void> {
    // Only a video track is listed; a test that needs sound or subtitles has to tell of them
    // itself. The cache reaches 30 seconds beyond the position: at 0.1 it ends at 30.1.
    await this.tell({
      'file-format': 'mkv',
      duration,
      'video-out-params': { dw: 1280, dh: 720 },
      'track-list': [{ type: 'video', id: 1, selected: true }],
      'demuxer-cache-time': at + 30,
      'eof-reached': false,
      'time-pos': at,
      seeking: false,
    });
  }

  async fail(code: MediaFailureCode, reason: string): Promise<void> {
    await this.settle();
    this.news({ kind: 'failed', code, reason });
    await this.settle();
  }

  async hinder(hindrance: MediaHindrance): Promise<void> {
    await this.settle();
    this.news({ kind: 'hindered', hindrance });
    await this.settle();
  }

  /** What its user or the app has done to the window. */
  changeWindow(event: WindowEvent): void {
    this.hears.window?.(event);
  }

  log(line: MediaLogLine): void {
    this.news({ kind: 'log', ...line });
  }

  private news(news: HostEvents['media']['news']): void {
    // The player number is the one that create answers. The opening is read when the news is sent,
    // so the news belongs to whatever is open by then.
    this.hears.media?.({ player: 1, opening: this.player.engine.opening, news });
  }

  private host(): PlayerInputs['host'] {
    // Holds just the calls the stage answers; the cast at the end keeps the compiler from asking
    // for the others.
    const media: Partial<Host['media']> = {
      create: async () => 1,
      open: async (_player, opening) => void this.openings.push(opening),
      chooseTracks: async (_player, _opening, options) => void (this.choice = options),
      command: async (_player, words) => void this.commands.push(words.join(' ')),
      // An async function waits for a promise it returns, so a property that never ends leaves the
      // question open. A name that isn't listed gives undefined.
      getProperty: async (_player, name) => this.properties[name],
      restart: this.restart,
      dispose: async () => undefined,
    };
    const http: Host['http'] = {
      send: async ({ url }) => {
        // Silence shows as a thrown timeout at once, without any time having to pass.
        if (this.httpStatus === undefined) throw new DOMException('No answer', 'TimeoutError');
        return { status: this.httpStatus, url, headers: {}, body: new ReadableStream() };
      },
    };
    const listen = <Name extends keyof HostEvents>(
      name: Name,
      listener: (event: HostEvents[Name]) => void,
    ): (() => void) => {
      Object.assign(this.hears, { [name]: listener });
      // Ending does nothing here: the listener stays until another takes its place.
      return () => undefined;
    };
    const device = { networks: async () => this.networks };
    return { device, media, window: this.window, http, listen } as unknown as Host;
  }
}
