import { isSure } from '../../catalog/candidates/match_rank.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { isEpisodePlayback } from '../../catalog/episodes/listed_episode.ts';
import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { storageKey } from '../../watch_state/content_identity.ts';
import type {
  CatchupOrder,
  EpisodeQuestion,
  NativeEpisodeTarget,
  NativePlayerCallbacks,
} from '../protocol/native_player_callbacks.ts';
import type {
  NativePlayerEvent,
  NativePlayerState,
  NativePositionReport,
  SourceChange,
} from '../protocol/native_player_event.ts';
import type { NativePlayerResult } from '../protocol/native_player_result.ts';
import type { NativePlayerSession } from '../protocol/native_player_session.ts';
import type { PendingNativeResult } from '../protocol/pending_native_result.ts';
import { EpisodeEpochs } from './episode_epochs.ts';
import { FollowedItem } from './followed_item.ts';
import type { NativePlayerHostInputs } from './native_player_host_inputs.ts';
import { NextEpisodeAhead } from './next_episode_ahead.ts';

const SUBTITLE_LIMIT_MS = 1500;
const UP_NEXT_LIMIT_MS = 10_000;

type Found = Promise<PlaybackRequest | undefined>;

interface PlaybackOwner {
  readonly inputs: NativePlayerHostInputs;
  /** What played is over, or has failed. */
  readonly isResting: boolean;
  /** Another source, or a channel of another one, plays. */
  claim(): void;
  followState(state: NativePlayerState): void;
  switchTo(request: PlaybackRequest): void;
}

/** One session as the app follows it: what plays in it now, and what the native player asks for. */
export class NativePlayback {
  readonly failedCandidateIds = new Set<string>();
  private lastFailure: PlaybackFailureKind | undefined;
  private session: NativePlayerSession | undefined;
  private item: FollowedItem;
  private nextEpisode = this.createNextEpisode();
  /** The label of the next episode, as the native player knows it. */
  private announced: string | undefined;
  private readonly epochs = new EpisodeEpochs<FollowedItem>();
  /** A channel, a past programme and the end: each makes void what was chosen before. */
  private choiceCount = 0;
  private stopHearing = (): void => undefined;

  constructor(
    private readonly owner: PlaybackOwner,
    request: PlaybackRequest,
    alternates: readonly StreamCandidate[],
  ) {
    this.item = this.createItem(request, alternates);
  }

  get request(): PlaybackRequest {
    return this.item.request;
  }

  get alternates(): readonly StreamCandidate[] {
    return this.item.alternates;
  }

  follow(session: NativePlayerSession): void {
    this.session = session;
    this.stopHearing = session.events.listen((event) => this.hear(event));
    this.announceUpNext();
    session.bindCallbacks(this.callbacks());
  }

  /** Nothing that is still under way counts any more. */
  end(): void {
    const { session } = this;
    this.session = undefined;
    this.stopHearing();
    if (session) reportFailureUnawaited(session.cancel(), 'native_player_cancel');
  }

  isOf(session: NativePlayerSession): boolean {
    return this.session === session;
  }

  async pollPosition(): Promise<void> {
    const { session } = this;
    if (!session || this.request.isLive) return;
    const report = await session.queryPosition();
    if (report && report.position > 0 && this.session === session) this.keepPlace(report);
  }

  /** Keeps what the native player says at the end. */
  takeResult(result: NativePlayerResult): void {
    this.choiceCount++;
    const isOfItem = this.accepts(result.epoch);
    this.epochs.dropPending();
    if (isOfItem) this.item.end(result);
  }

  /** A result that was kept may be of the episode that was handed out last. */
  takePendingIdentity({ identity }: PendingNativeResult): void {
    const handedOut = this.epochs.pending?.request.identity;
    if (!identity || !handedOut || storageKey(identity) !== storageKey(handedOut)) return;
    this.beginEpisode(this.epochs.beginPending());
  }

  takeNextEpisode(): Found {
    return this.nextEpisode.take(this.request);
  }

  /** A line that takes long is left out. */
  async subtitleLine(request = this.request): Promise<string | undefined> {
    if (request.isLive) return undefined;
    const { startTimer, subtitleLineFor } = this.inputs;
    const line = limitWait(startTimer, SUBTITLE_LIMIT_MS, subtitleLineFor(request));
    return line.catch(() => undefined);
  }

  private get inputs(): NativePlayerHostInputs {
    return this.owner.inputs;
  }

  private hear(event: NativePlayerEvent): void {
    const { inputs } = this;
    switch (event.type) {
      case 'heartbeat':
        reportFailureUnawaited(inputs.onHeartbeat(), 'playback_heartbeat');
        break;
      case 'state':
        this.item.changeState(event.state);
        inputs.onPlayingChanged(event.state === 'playing');
        this.owner.followState(event.state);
        break;
      case 'progress':
        this.keepPlace(event);
        break;
      case 'paused':
        if (!this.accepts(event.epoch)) break;
        inputs.onPaused(this.request, event.position, event.duration);
        break;
      case 'sourceChanged':
        if (this.accepts(event.epoch)) this.changeSource(event);
        break;
      case 'error':
        if (event.candidateId !== undefined) this.failedCandidateIds.add(event.candidateId);
        this.lastFailure = event.kind;
        this.item.fail(event.kind);
        break;
      case 'videoSize':
      case 'closed':
    }
  }

  private keepPlace(report: NativePositionReport): void {
    if (!this.accepts(report.epoch)) return;
    this.item.keepPlace(report);
    this.nextEpisode.lookAhead(this.request, report.position, report.duration);
  }

  /** Whether news are of what plays. An episode that was handed out begins with the first of them. */
  private accepts(epoch: number | undefined): boolean {
    this.beginEpisode(this.epochs.begin(epoch));
    return this.epochs.isCurrent(epoch);
  }

  private beginEpisode(episode: FollowedItem | undefined): void {
    if (!episode) return;
    this.item = episode;
    this.failedCandidateIds.clear();
    this.nextEpisode = this.createNextEpisode();
    this.owner.claim();
    this.announceUpNext();
  }

  /** The native player has helped itself to another stream. */
  private changeSource({ candidateId, ...change }: SourceChange): void {
    const { item, owner } = this;
    if (candidateId === this.request.candidateId) {
      // Some players tell a stream more than once.
      if (owner.isResting) item.playAnew(PlaybackRequest.triedAgain(this.request));
      return;
    }
    const alternate = this.alternates.find(({ id }) => id === candidateId);
    if (!alternate) return;
    const { title, isLive } = this.request;
    // An addon lists none.
    const { episodes } = alternate.episodes.length > 0 ? alternate : this.request;
    const stream = { ...PlaybackRequest.fromCandidate(alternate), title, isLive, episodes };
    const hasFailed = this.failedCandidateIds.has(this.request.candidateId ?? '');
    const { isChosen = !hasFailed, kind = this.lastFailure } = change;
    const how = { isChosen, isDoubtful: !isSure(alternate), languageHint: undefined };
    const resumePosition = item.place;
    const context = { ...this.request, candidateId, resumePosition };
    const next = PlaybackRequest.withContext({ ...stream, ...how }, context);
    // Nobody but the viewer goes back to what has failed.
    const failed = item.failed.get(candidateId);
    if (isChosen) item.playAnew(next);
    else if (failed) item.playAnew({ ...PlaybackRequest.triedAgain(failed), resumePosition });
    else item.playInstead(next, kind);
    owner.claim();
  }

  private callbacks(): NativePlayerCallbacks {
    const answers = this.inputs.liveAnswers;
    return {
      ...answers,
      resolveEpisode: (question) => this.resolveEpisode(question),
      renewStream: this.inputs.renewStream,
      resolveAdjacent: (direction) => this.zap(answers.resolveAdjacent(direction)),
      resolveByNumber: (number) => this.zap(answers.resolveByNumber(number)),
      channelSelected: (id, groupId) => this.zap(answers.channelSelected(id, groupId)),
      playCatchup: (order) => void this.playCatchup(order),
    };
  }

  /** To find it may take a panel seconds. By then the viewer may have chosen something else, or left. */
  private async playCatchup(order: CatchupOrder): Promise<void> {
    const choice = ++this.choiceCount;
    const isWanted = (): boolean => this.session !== undefined && this.choiceCount === choice;
    try {
      const found = await this.inputs.liveAnswers.findCatchup(order);
      if (!found) throw new Error('CATCHUP_NOT_FOUND');
      if (isWanted()) this.owner.switchTo(found);
    } catch (error) {
      if (isWanted()) this.inputs.onCatchupFailed(error);
    }
  }

  /** The episode is the native player's to begin; until then the present one plays. */
  private async resolveEpisode(
    question: EpisodeQuestion,
  ): Promise<NativeEpisodeTarget | undefined> {
    const { direction, lastPosition: position, duration, autoAdvance: completed } = question;
    const { inputs, request } = this;
    if (!isEpisodePlayback(request)) return undefined;
    if (position > 0) this.item.tell({ position, duration, completed, rewound: false });
    const next =
      direction < 1 ? await inputs.resolvePreviousEpisode(request) : await this.takeNextEpisode();
    if (!next || !this.isPlaying(request)) return undefined;
    const alternates = inputs.alternatesFor(next);
    const subtitle = await this.subtitleLine(next);
    if (!this.isPlaying(request)) return undefined;
    const epoch = this.epochs.issue(this.createItem(next, alternates));
    return { request: next, alternates, subtitle, epoch };
  }

  private isPlaying(request: PlaybackRequest): boolean {
    return this.session !== undefined && this.request === request;
  }

  private async zap(found: Found): Found {
    this.choiceCount++;
    const request = await found;
    if (!request || !this.session) return undefined;
    const isSameSource = request.sourceId === this.request.sourceId;
    this.item = this.createItem(request, this.alternates);
    if (isSameSource) this.inputs.onLiveChannelSwitched(request);
    else this.owner.claim();
    return request;
  }

  /** First what should come by the count of the film database; once the next episode was found, what will play. */
  private announceUpNext(next?: PlaybackRequest): void {
    const { session, request, inputs, item } = this;
    if (request.isLive || !session) return;
    if (!next) this.announced = undefined;
    void limitWait(inputs.startTimer, UP_NEXT_LIMIT_MS, inputs.upNextInfo(request, next))
      .then((card) => {
        const isNews = next ? card?.label !== this.announced : this.announced === undefined;
        if (!card || !isNews || this.session !== session || this.item !== item) return undefined;
        this.announced = card.label;
        return session.setUpNext(card);
      })
      // Without a card the native player names nothing.
      .catch(() => undefined);
  }

  private createItem(
    request: PlaybackRequest,
    alternates: readonly StreamCandidate[],
  ): FollowedItem {
    return new FollowedItem(request, alternates, () => this.inputs);
  }

  private createNextEpisode(): NextEpisodeAhead {
    return new NextEpisodeAhead(
      (request) => this.inputs.resolveNextEpisode(request),
      // Meanwhile another one may play.
      (next, { identity }) => this.request.identity === identity && this.announceUpNext(next),
    );
  }
}
