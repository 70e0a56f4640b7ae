/*
 * Plays the native side in tests, over the host's own channels. Creating it registers the
 * launcher; start then builds the app's driver with harmless defaults and lets it launch, which
 * registers the channel and the events of that session. From there on tell and ask go from the
 * player to the app, while calls and reports collect what the app sent and what the driver
 * reported. Time is faked, so a test has to settle before it looks at the outcome.
 */
import { vi } from 'vitest';
import { createChannels } from '../../../host/channels/channels.ts';
import type { NativeSink } from '../../../host/channels/native_channels.ts';
import { HostEventHub } from '../../../host/host_event_hub.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import type { ChannelHost } from '../../platform/channels/native_calls.ts';
import type { ChannelError } from '../../platform/host/errors.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { requestFor } from '../../player/testing/player_stage.ts';
import type {
  NativeLiveAnswers,
  NativePlayerHostInputs,
} from '../host/native_player_host_inputs.ts';
import { NativePlayerHostState } from '../host/native_player_host_state.ts';

type Inputs = NativePlayerHostInputs;

/** A native player behind the host's channels that does what the test says, and the app's driver of it. */
export class NativeStandIn {
  readonly time = new FakeTime();
  /** The launches, and what came over the channel of each session. */
  readonly launches: string[] = [];
  /**
   * In the order of arrival, and not emptied by a new launch: the calls of a second session follow
   * those of the first.
   */
  readonly calls: [method: string, argument: PlainData][] = [];
  /**
   * Handed out when the app asks for a pending result, even while a refusal is set.
   */
  keptResult = '';
  /**
   * Once set, it is thrown in place of a launch, which then isn't listed among the launches
   * either.
   */
  refusal: ChannelError | undefined;
  /**
   * Belongs to the latest launch. A new one replaces the id at once, but the sink only when its
   * events are listened to.
   */
  private sessionId = '';
  private sink: NativeSink | undefined;

  private constructor(
    private readonly native: Awaited<ReturnType<typeof createChannels>>,
    readonly app: ChannelHost,
  ) {
    // The method's name is compared for the pending result only; any other call counts as a
    // launch.
    native.handleMethods('orvy.player.launcher', (method, argument) => {
      if (method === 'consumePendingResult') return this.keptResult;
      if (this.refusal) throw this.refusal;
      return this.launch(argument as { sessionId: string; payloadJson: string });
    });
  }

  /**
   * A constructor can't wait for the channels, so they are made here. The hub's listen is bound
   * because it is handed over without its hub.
   */
  static async create(): Promise<NativeStandIn> {
    const events = new HostEventHub();
    const channels = await createChannels(events);
    return new NativeStandIn(channels, { channels, listen: events.listen.bind(events) });
  }

  /**
   * What the latest launch carried, parsed anew with each access; an empty object before the first
   * one.
   */
  get payload(): JsonObject {
    return JSON.parse(this.launches.at(-1) ?? '{}') as JsonObject;
  }

  readonly settings: Inputs['settings'] = {
    interfaceLanguage: 'en',
    subtitleMode: 'off',
    decoder: 'auto',
    surroundSoundEnabled: false,
    autoplay: true,
    nextEpisodeTiming: 'end',
    nextEpisodeOffset: { value: 90, isPercent: true },
    videoFit: 'fit',
  };

  /** Everything the app reports, to be looked at. */
  readonly reports = {
    onExit: vi.fn<Inputs['onExit']>(),
    onHeartbeat: vi.fn<Inputs['onHeartbeat']>(async () => undefined),
    onProgress: vi.fn<Inputs['onProgress']>(),
    onPaused: vi.fn<Inputs['onPaused']>(),
    onPlayingChanged: vi.fn<Inputs['onPlayingChanged']>(),
    onFailure: vi.fn<Inputs['onFailure']>(),
    onRequestChanged: vi.fn<Inputs['onRequestChanged']>(async () => undefined),
    onRest: vi.fn<Inputs['onRest']>(),
    onLiveChannelSwitched: vi.fn<Inputs['onLiveChannelSwitched']>(),
    onRefused: vi.fn<Inputs['onRefused']>(),
    onCatchupFailed: vi.fn<Inputs['onCatchupFailed']>(),
    navigateTo: vi.fn<Inputs['navigateTo']>(),
  };

  /**
   * The changes are spread last and win over the defaults. Live answers are merged one by one
   * instead: given as a whole, a single answer of a test would remove all the silent ones.
   */
  async start(
    changes: Partial<Omit<Inputs, 'liveAnswers'>> & {
      readonly liveAnswers?: Partial<NativeLiveAnswers>;
    } = {},
  ): Promise<NativePlayerHostState> {
    const { liveAnswers, ...others } = changes;
    const host = new NativePlayerHostState({
      ...this.reports,
      players: [this.app],
      // A function, as the time moves on during a test; a value taken here would stay at the
      // start.
      now: () => this.time.now,
      startTimer: this.time.startTimer,
      frameTime: () => 1000.5,
      request: requestFor('film.mkv'),
      alternates: [],
      settings: this.settings,
      labels: {},
      rememberViewer: async () => undefined,
      alternatesFor: () => [],
      renewStream: async (stream) => stream,
      subtitleLineFor: async () => undefined,
      upNextInfo: async () => undefined,
      resolveNextEpisode: async () => undefined,
      resolvePreviousEpisode: async () => undefined,
      pickEpisode: async () => undefined,
      liveAnswers: { ...silent, ...liveAnswers },
      ...others,
    });
    host.start();
    // The launch goes over asynchronous channels, so it needs this before a test can look at it.
    await this.settle();
    return host;
  }

  settle(): Promise<void> {
    return this.time.pass(0);
  }

  /** The native player tells something. */
  async tell(event: { readonly type: string; readonly [name: string]: PlainData }): Promise<void> {
    // Until the app listens to the session's events there is no sink, and what is told is lost
    // without an error.
    this.sink?.send(event);
    await this.settle();
  }

  /** The native player asks something. */
  ask(method: string, argument: PlainData = {}): Promise<PlainData> {
    // Questions have a channel of their own beside that of the session. The limit of five seconds
    // is real time, not the faked one, so a question without an answer fails and doesn't hang.
    const channel = `orvy.player.session/${this.sessionId}/live`;
    return this.native.callApp(channel, method, argument, AbortSignal.timeout(5000));
  }

  private launch({ sessionId, payloadJson }: { sessionId: string; payloadJson: string }): string {
    this.launches.push(payloadJson);
    this.sessionId = sessionId;
    const name = `orvy.player.session/${sessionId}`;
    // Both handlers are registered before the id is returned, as the app can use the session from
    // then on.
    this.native.handleMethods(name, (method, argument) => {
      this.calls.push([method, argument]);
      return method === 'position' ? { positionMs: 0 } : null;
    });
    // The sink comes once the app listens. Ending that does nothing here, so the last sink is
    // kept.
    this.native.handleStream(`${name}/events`, (_argument, sink) => {
      this.sink = sink;
      return () => undefined;
    });
    return sessionId;
  }
}

const nothing = async () => undefined;

/**
 * Answers each live question with undefined, so that a test has to give only those it is about.
 */
const silent: NativeLiveAnswers = {
  resolveAdjacent: nothing,
  resolveByNumber: nothing,
  osdInfo: nothing,
  listChannelGroups: nothing,
  listChannels: nothing,
  channelSelected: nothing,
  readEpgRange: nothing,
  findCatchup: nothing,
  readZapHistory: nothing,
  toggleChannelFavorite: nothing,
  searchChannels: nothing,
};
