import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { PlaybackFailureKind } from '../../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { Clock } from '../../../core/environment/clock.ts';
import { NamedTimers } from '../../../core/environment/named_timers.ts';
import type { StartTimer } from '../../../core/environment/timer.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import type { NativeSide } from '../../../platform/channels/page_channels.ts';
import type { PlainData } from '../../../platform/host/plain_data.ts';
import { isJsonObject, optionalText } from '../../../platform/json/json_object.ts';
import type { PlayerScaffoldState } from '../../../player/scaffold/player_scaffold_state.ts';
import type { NativePlayerResultReason } from '../../protocol/native_player_result.ts';
import { AppLine } from './app_line.ts';
import { AppQuestions } from './app_questions.ts';
import type { ListedChannel } from './channel_answers.ts';
import type { KeptResult } from './kept_result.ts';
import { type LaunchOrder, readLaunchOrder } from './launch_order.ts';
import { PlaybackEnd } from './playback_end.ts';
import { PlayedItem } from './played_item.ts';
import type { EpisodeOrder } from './stream_orders.ts';
import type { TvSessionView } from './tv_session_view.ts';

export interface SessionServices {
  readonly native: NativeSide;
  readonly now: Clock;
  readonly startTimer: StartTimer;
  readonly kept: KeptResult;
}

export interface ChosenChannel {
  /** None when it plays already. No list may close without it: the app has changed channels. */
  readonly request: Promise<PlaybackRequest | undefined>;
}

/** One playback on behalf of the app: does what it says, and tells it what happens. */
export class TvSession {
  readonly order: LaunchOrder;
  readonly questions: AppQuestions;
  readonly timers: NamedTimers<'notice' | 'leaving'>;
  view: TvSessionView;
  /** What the back key does. */
  goBack = (): void => this.finish('userClosed');
  private readonly app: AppLine;
  private item: PlayedItem;
  private player: PlayerScaffoldState | undefined;
  private playbackEnd: PlaybackEnd | undefined;
  private wantedDirection: 1 | -1 = 1;
  private found: EpisodeOrder | undefined;
  private readonly listeners = new Set<() => void>();

  constructor(
    readonly id: string,
    payload: string,
    private readonly services: SessionServices,
    private readonly onEnd: () => void,
  ) {
    this.order = readLaunchOrder(payload);
    this.view = {
      candidateId: this.order.request.candidateId,
      announcedEpisode: undefined,
      notice: undefined,
      hasEnded: false,
      isLeaving: false,
    };
    this.timers = new NamedTimers(services.startTimer);
    this.app = new AppLine(services.native, id, (method, argument) =>
      this.answer(method, argument),
    );
    this.questions = new AppQuestions((...call) => this.app.ask(...call), services.startTimer);
    this.item = this.createItem({ ...this.order, epoch: 0 });
  }

  /** The other streams of what plays. */
  get alternates(): readonly StreamCandidate[] {
    return this.item.order.alternates.filter(({ id }) => id !== this.view.candidateId);
  }

  /** A player is there for this session. What is heard of its engine ends with that. */
  follow(player: PlayerScaffoldState): void {
    const { engine } = player;
    this.player = player;
    this.playbackEnd = new PlaybackEnd(this, player);
    this.item = this.createItem(this.item.order);
    const channels = this.order.wishes.surroundSoundEnabled ? 'auto-safe' : 'stereo';
    const set = player.unlessGone(engine.setProperty('audio-channels', channels));
    reportFailureUnawaited(set, 'tv_player_sound');
    engine.listen('opening', () => {
      // While it rests, this only ends what has failed, which the app needn't claim again.
      if (player.claim.isHeld) this.app.tell('state', { value: 'buffering' });
    });
    // The player itself hears it later, and may go on from the end.
    engine.listen('position', () => queueMicrotask(() => this.item.tellPlace(this.now)));
  }

  /** For who shows the session. */
  answerBackKey(goBack: () => void): void {
    this.goBack = goBack;
  }

  beat(): void {
    this.app.tell('heartbeat');
  }

  changePlaying(isPlaying: boolean): void {
    this.app.tell('state', { value: isPlaying ? 'playing' : 'paused' });
  }

  /** Nothing plays for now. */
  rest(state: 'ended' | 'idle'): void {
    this.app.tell('state', { value: state });
  }

  pause(): void {
    this.item.pause(this.now);
  }

  fail({ candidateId }: PlaybackRequest, kind: PlaybackFailureKind): void {
    this.app.tell('error', { kind: PlaybackFailureKind.textOf(kind), candidateId });
  }

  selectChannel({ id, isCurrent }: ListedChannel, groupId?: string): ChosenChannel {
    const { view } = this.player ?? {};
    const chosen = this.questions.selectChannel(id, groupId);
    // One that failed is present but doesn't play.
    const isSilent = isCurrent && view?.failure !== undefined;
    return { request: isSilent ? chosen.then((found) => found ?? view.request) : chosen };
  }

  /** The channel that is watched, from wherever its source offers it now. */
  async presentChannel(): Promise<PlaybackRequest | undefined> {
    const { channelId } = (await this.questions.osdInfo()) ?? {};
    return channelId === undefined ? undefined : this.questions.selectChannel(channelId);
  }

  /** Asks the app for the episode that follows, or the one before: it finds it only now. */
  async findEpisode(direction: 1 | -1): Promise<PlaybackRequest | undefined> {
    this.wantedDirection = direction;
    const { positionMs: position, durationMs } = this.item.place;
    const { view, isSeen: hasEnded = false } = this.player ?? {};
    const isSeen = direction > 0 && (hasEnded || view?.upNext !== undefined);
    const duration = durationMs ?? undefined;
    this.found = await this.questions.episode({ direction, isSeen, position, duration });
    return this.found?.request;
  }

  handleEnd(): void {
    this.playbackEnd?.handleEnd();
  }

  episodeNotFound(): void {
    this.playbackEnd?.foundNothing(this.wantedDirection);
  }

  /** Another episode plays, or another stream of the same. */
  changeRequest(request: PlaybackRequest): void {
    const { found } = this;
    // The present one may only be opened anew.
    if (found?.request === request && found !== this.item.order) {
      this.item = this.createItem(found);
      this.playbackEnd?.begin();
      this.show({ announcedEpisode: undefined });
    }
    const { candidateId, url, isChosen = false, failures = [] } = request;
    this.show({ candidateId, hasEnded: false });
    if (candidateId === undefined) return;
    const { epoch } = this.item.order;
    const kind = failures.at(-1)?.kind;
    this.app.tell('sourceChanged', { candidateId, url: url.toString(), epoch, isChosen, kind });
  }

  /** Ends the session from here; the app decides what follows, or goes to that page of its own. */
  finish(reason: NativePlayerResultReason, navigateTo?: string): void {
    const { positionMs: lastPositionMs, ...place } = this.item.place;
    const { failures, isSeen: completed = false } = this.player ?? {};
    const failedCandidateIds = [...(failures?.failedCandidates ?? [])];
    const ending = { reason, completed, navigateTo, failedCandidateIds };
    this.app.tell('result', { ...ending, lastPositionMs, ...place });
    this.end();
  }

  /** Nothing more is told or asked. */
  end(): void {
    this.timers.cancelAll();
    this.app.end();
    this.questions.end();
    reportFailureUnawaited(this.services.kept.drop(), 'tv_player_drop_place');
    this.onEnd();
  }

  /** Ends once nothing plays for this session any more. */
  async close(): Promise<void> {
    this.player?.dispose();
    // An engine that could not be ended is reported there.
    await this.player?.ended.catch(() => undefined);
  }

  show(changes: Partial<TvSessionView>): void {
    this.view = { ...this.view, ...changes };
    for (const listener of this.listeners) listener();
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private get now(): number {
    return this.services.now().getTime();
  }

  private answer(method: string, argument: PlainData): PlainData {
    if (method === 'position') return this.item.place;
    if (method === 'cancel') this.end();
    if (method === 'setUpNext' && isJsonObject(argument)) {
      const label = optionalText(argument, 'label');
      const title = optionalText(argument, 'title');
      const imageUrl = optionalText(argument, 'stillUrl');
      this.show({ announcedEpisode: { label, title, imageUrl } });
    }
    return null;
  }

  private createItem(order: PlayedItem['order']): PlayedItem {
    return new PlayedItem(order, this.player, this.app, this.services.kept);
  }
}
