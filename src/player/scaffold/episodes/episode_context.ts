/*
 * Starts the lookups around the playing episode in the background and hands their results to the
 * view and to the switching of episodes. The search for the next episode is kept as a promise, so
 * a viewer who is faster than the search waits for the same one. begin() forgets the results of
 * the episode before and has to come before the tasks are started. A result that arrives after the
 * opening has changed is not shown.
 */
import {
  entryIdentity,
  isEpisodePlayback,
  nextListedEpisode,
  type UpNextEpisodeInfo,
} from '../../../catalog/episodes/listed_episode.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { limitWait } from '../../../core/environment/limit_wait.ts';
import type { ContentIdentity } from '../../../watch_state/content_identity.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const LOOKUP_LIMIT_MS = 5000;

type Prepared = Promise<PlaybackRequest | undefined>;

/** Finds out, while an episode plays, what comes before and after it. */
export class EpisodeContext {
  /**
   * Set while a search runs or once it has found something. A search without a result clears it,
   * which lets another one begin.
   */
  nextPrefetch: Prepared | undefined;
  nextInfo: Promise<UpNextEpisodeInfo | undefined> | undefined;
  private previousPrefetch: Prepared | undefined;
  private hasAskedAgain = false;

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    this.nextPrefetch = undefined;
    this.nextInfo = undefined;
    this.previousPrefetch = undefined;
    this.hasAskedAgain = false;
    this.player.show({ nextRequest: undefined, nextEpisodeInfo: undefined });
  }

  startEpisodeContextTasks(): void {
    const { inputs, request } = this.player;
    this.prefetchNextEpisode();
    this.nextInfo = this.fetchNextInfo();
    // With findsEpisodesLate neither the title nor the episode before is looked up, and
    // prefetchNextEpisode() starts nothing either.
    if (request.identity?.mediaType !== 'episode' || inputs.findsEpisodesLate) return;
    void this.fetchEpisodeTitle(request.identity);
    this.previousPrefetch = inputs.onPreviousEpisode?.(request).catch(() => undefined);
  }

  /** The last try before the end. */
  requestNextPrefetchOnce(): void {
    // A search that still runs or has succeeded is not repeated; one that found nothing gets a
    // single second chance until begin().
    if (this.nextPrefetch || this.hasAskedAgain) return;
    this.hasAskedAgain = true;
    this.prefetchNextEpisode();
  }

  /** Good for one use. */
  takePreviousPrefetch(): Prepared | undefined {
    const prefetch = this.previousPrefetch;
    this.previousPrefetch = undefined;
    return prefetch;
  }

  /**
   * A promise that fails or takes more than 5 seconds ends as undefined, so callers have one check
   * for all cases.
   */
  lookUp<Found>(found: Promise<Found | undefined> | undefined): Promise<Found | undefined> {
    if (!found) return Promise.resolve(undefined);
    const { startTimer } = this.player.inputs;
    return limitWait(startTimer, LOOKUP_LIMIT_MS, found).catch(() => undefined);
  }

  private prefetchNextEpisode(): void {
    const { inputs, request } = this.player;
    if (this.nextPrefetch || !isEpisodePlayback(request) || inputs.findsEpisodesLate) return;
    // Kept together with a possible rejection: receiveNextEpisode() swallows it for itself, while
    // playNextEpisode(), waiting for the same promise, gets the error and can show it.
    this.nextPrefetch = inputs.onNextEpisode?.(request);
    if (this.nextPrefetch) void this.receiveNextEpisode(this.nextPrefetch);
  }

  private async receiveNextEpisode(prefetch: Prepared): Promise<void> {
    const { player } = this;
    const { opening } = player.engine;
    const nextRequest = await prefetch?.catch(() => undefined);
    if (!player.isCurrent(opening)) return;
    if (!nextRequest) this.nextPrefetch = undefined;
    player.show({ nextRequest });
    player.upNext.catchUp();
  }

  private async fetchNextInfo(): Promise<UpNextEpisodeInfo | undefined> {
    const { player } = this;
    const { opening } = player.engine;
    const entry = nextListedEpisode(player.request);
    const identity = entry && entryIdentity(player.request, entry);
    const info = await this.lookUp(identity && player.inputs.onUpNextInfo?.(identity));
    // Only the view depends on the opening. The info is returned in either case, because
    // requestForEpisodeEntry() waits for it too.
    if (info && player.isCurrent(opening)) player.show({ nextEpisodeInfo: info });
    return info;
  }

  private async fetchEpisodeTitle(identity: ContentIdentity): Promise<void> {
    const { player } = this;
    if (player.request.episodeTitle?.trim()) return;
    const { opening } = player.engine;
    const info = await this.lookUp(player.inputs.onUpNextInfo?.(identity));
    const episodeTitle = info?.title?.trim();
    if (!episodeTitle || !player.isCurrent(opening)) return;
    const names = { episodeTitle, episodeStillUrl: info?.stillUrl };
    player.show({ request: PlaybackRequest.copyWith(player.request, names) });
  }
}
