/*
 * Turns the wish for another episode, from a button, from the end of the present one or from a
 * list, into a request that is played instead. Each way hands a function that finds the request to
 * runEpisodeNavigation(), which lets one run at a time, drops results that come too late and frees
 * the lock at the end. What is found goes through renewStream, if there is one, before
 * applyResolvedEpisode() reports the old episode and starts the new one.
 */
import {
  entryIdentity,
  nextListedEpisode,
  type PlayableEntry,
  requestForEntry,
} from '../../../catalog/episodes/listed_episode.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { limitWait } from '../../../core/environment/limit_wait.ts';
import { errorText } from '../../../core/errors/error_text.ts';
import { isTimeout } from '../../../core/errors/is_timeout.ts';
import { privateName } from '../../../core/reporting/redaction/private_name.ts';
import { scrubText } from '../../../core/reporting/redaction/scrub_text.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { PlayerScaffoldState } from '../player_scaffold_state.ts';

const NAVIGATION_LIMIT_MS = 60_000;

type Resolve = () => Promise<PlaybackRequest | undefined>;

interface Navigation {
  readonly automatic?: boolean;
  /** The known other streams are those of the episode before. */
  readonly fromEpisodeList?: boolean;
  /** The present episode: who follows the card that announces the next one has seen it. */
  readonly isSeen?: boolean;
  /** Chosen by the viewer in a list, who takes the time that it takes. */
  readonly isPick?: boolean;
}

/** Leads from one episode to another: one way at a time. */
export class EpisodeSwitching {
  isNavigating = false;
  /**
   * The number of the latest run. begin() can free the lock while a run still waits, and the
   * number then tells that run that it may no longer act.
   */
  private lastNavigation = 0;
  private askedAgain: PlaybackRequest | undefined;

  constructor(private readonly player: PlayerScaffoldState) {}

  begin(): void {
    this.isNavigating = false;
    this.player.show({ isNavigationBusy: false });
  }

  playNextEpisode({ automatic = false, isSeen = false } = {}): Promise<void> {
    // Only a press can ask again; an automatic start goes straight on to the next episode.
    if (!automatic && this.asksAgain()) return Promise.resolve();
    const { episodeContext, inputs, request, view } = this.player;
    const entry = nextListedEpisode(request);
    // Used when the list names no next episode. The request already shown comes first, then the
    // search that may still run, and a new search only if both gave nothing.
    const find = async () =>
      view.nextRequest ?? (await episodeContext.nextPrefetch) ?? inputs.onNextEpisode?.(request);
    const resolve = entry ? () => this.requestForEpisodeEntry(entry) : find;
    const fromEpisodeList = entry !== undefined;
    return this.runEpisodeNavigation(resolve, { automatic, isSeen, fromEpisodeList });
  }

  playPreviousEpisode(): Promise<void> {
    const { player } = this;
    return this.runEpisodeNavigation(
      async () =>
        (await player.episodeContext.takePreviousPrefetch()) ??
        player.inputs.onPreviousEpisode?.(player.request),
    );
  }

  openEpisodePicker(): Promise<void> {
    const { player } = this;
    const { onEpisodePicker } = player.inputs;
    const ask = async () =>
      onEpisodePicker && player.controls.keepControlsWhile(onEpisodePicker(player.request));
    return this.runEpisodeNavigation(ask, { isPick: true });
  }

  /**
   * What follows a notice is first of all the episode in whose place it came. Only once: that may never come,
   * or the notice was an episode as short as that.
   */
  private asksAgain(): boolean {
    const { freshStart, request } = this.player;
    // The request is compared as an object: a further press during the same request goes on to the
    // next episode.
    if (this.isNavigating || this.askedAgain === request) return false;
    if (!freshStart.replacesNotice()) return false;
    this.askedAgain = request;
    return true;
  }

  private async runEpisodeNavigation(resolve: Resolve, navigation: Navigation = {}): Promise<void> {
    const { player } = this;
    if (!player.isMounted || this.isNavigating) return;
    const { isPick = false, automatic = false } = navigation;
    const { opening } = player.engine;
    const number = ++this.lastNavigation;
    this.isNavigating = true;
    player.show({ isNavigationBusy: !isPick });
    try {
      const asked = this.findWhereItLies(resolve);
      // A pick may take as long as the list stays open. The other ways end with a timeout after 60
      // seconds, so that a search without an answer does not hold the lock for ever.
      const found = isPick
        ? await asked
        : await limitWait(player.inputs.startTimer, NAVIGATION_LIMIT_MS, asked);
      if (number !== this.lastNavigation || !player.isMounted) return;
      // Other media has begun during the wait, and the result would take the viewer away from it.
      // A pick is exempt, because the choice holds whatever plays behind the list.
      if (!isPick && !player.isCurrent(opening)) {
        console.log(
          '[Orvy][playerScaffold] episode navigation dropped: the media it was resolved for is no longer playing',
        );
      } else if (found) {
        player.upNext.countStart(automatic);
        await this.applyResolvedEpisode(found, navigation);
      } else if (!isPick) {
        // A pick without a result is left out, since closing the list needs no message.
        this.showFailure();
      }
    } catch (error) {
      this.showFailure(isTimeout(error) ? undefined : error);
    } finally {
      // A run that was overtaken must not free the lock of its successor. The lock goes before
      // catchUp(), because an episode that ended behind an open list is followed from there, and
      // its start would be refused while isNavigating is set.
      if (number === this.lastNavigation) {
        this.begin();
        player.upNext.catchUp();
        player.claim.giveBackAtEnd();
      }
    }
  }

  /** It may have been found when the present episode began. */
  private async findWhereItLies(resolve: Resolve): Promise<PlaybackRequest | undefined> {
    const { renewStream } = this.player.inputs;
    const found = await resolve();
    return found && renewStream ? renewStream(found) : found;
  }

  private async applyResolvedEpisode(
    next: PlaybackRequest,
    { fromEpisodeList = false, isSeen = false }: Navigation,
  ): Promise<void> {
    const { player } = this;
    console.log(`[Orvy][playerScaffold] _applyResolvedEpisode next=${privateName(next.title)}`);
    // Reported before the resets and before playInstead(), while the player still holds the
    // episode that is being left.
    player.progress.reportProgress(isSeen);
    player.progress.reset();
    player.freshStart.reset();
    player.failures.resetErrorState();
    await player.playInstead(next, { mayChangeSource: !fromEpisodeList });
  }

  private async requestForEpisodeEntry(entry: PlayableEntry): Promise<PlaybackRequest> {
    const { request, inputs, episodeContext } = this.player;
    const identity = entryIdentity(request, entry);
    // Both run side by side. lookUp() gives undefined for a failure or a long wait, so a missing
    // resume position or info does not keep the episode from starting.
    const [resumePosition, info] = await Promise.all([
      episodeContext.lookUp(identity && inputs.onResumeLookup?.(identity)),
      episodeContext.nextInfo,
    ]);
    return requestForEntry(request, entry, { resumePosition, info });
  }

  private showFailure(error?: unknown): void {
    const { player } = this;
    // The player may have been taken away during the wait, and then nobody is left to read the
    // message.
    if (!player.isMounted) return;
    const text = lookupOrvyL10n(player.inputs.interfaceLanguage).player.episodeNotLoaded;
    player.inputs.showMessage(
      error === undefined ? text : `${text} (${scrubText(errorText(error))})`,
    );
  }
}
