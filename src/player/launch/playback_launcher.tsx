/*
 * Turns a chosen film or episode into an open player page. Both entry points build a content
 * identity and share one private path: it prepares a request from several lookups, claims a
 * playback lease, publishes the request as the current playback and pushes the player route. The
 * notifier's single state holds the newest launch, so an older one that is still waiting finds
 * itself replaced and opens nothing. Errors on the way are tracked and reported, and shown in a
 * dialog if the page is still there.
 */
import { playbackLeaseProvider } from '../../account/leases/playback_lease_notifier.ts';
import { releaseLease } from '../../account/leases/release_lease.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { streamRenewal } from '../../catalog/discovery/renew_stream.ts';
import { knownRunningTime, lookupEpisodeMetadata } from '../../catalog/episodes/episode_lookup.ts';
import { startsAsStopgap } from '../../catalog/episodes/episode_version.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { runningTimeOf } from '../../catalog/tmdb/tmdb_titles.ts';
import { trackBootstrapPlaybackFailure } from '../../core/analytics/track_bootstrap_playback_failure.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { showDialog } from '../../orvy_design/dialogs/show_dialog.tsx';
import { viewSize } from '../../orvy_design/layout/view_size.ts';
import type { Router } from '../../platform/navigator/router.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { type ContentIdentity, storageKey } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';
import { lookupResumePosition } from '../page/episode_answers.ts';
import { prepareSystemUiForPlayback } from '../scaffold/prepare_system_ui.ts';
import { PlaybackFailurePanel } from './playback_failure_panel.tsx';

/** Where a playback is started from. */
export interface LaunchPage {
  readonly router: Router;
  /** Whether the viewer is still there. */
  readonly isMounted: () => boolean;
}

interface MovieLaunch {
  readonly candidate: StreamCandidate;
  readonly contentId: string;
  /** "local" for an indexed film of the user's own, else who tells of it. */
  readonly provider: string;
  readonly mediaInfo: ContentSnapshot;
  /** Where the launch came from, for the statistics. */
  readonly extra?: string;
  /** Where the title was left, in milliseconds, if that is kept under another id. */
  readonly placeElsewhere?: number;
  /** The viewer chose this very stream. */
  readonly isChosen?: boolean;
}

interface EpisodeLaunch extends MovieLaunch {
  readonly seasonNumber: number;
  readonly episodeNumber: number;
}

interface Launch {
  readonly page: LaunchPage;
  /** Tells titles and their streams apart. */
  readonly key: string;
}

/** Starts films and episodes from wherever they are chosen. Its state is what is on its way to the player. */
export class PlaybackLauncher extends Notifier<Launch | undefined> {
  /**
   * Undefined means that nothing is on its way; each launch returns to it when it ends, unless a
   * newer one has taken over.
   */
  build(): Launch | undefined {
    return undefined;
  }

  launchMoviePlayback(page: LaunchPage, movie: MovieLaunch): Promise<void> {
    const { provider: idProvider, contentId } = movie;
    return this.launch(page, movie, { provider: idProvider, mediaType: 'movie', contentId });
  }

  launchEpisodePlayback(page: LaunchPage, episode: EpisodeLaunch): Promise<void> {
    const { provider: idProvider, contentId, seasonNumber, episodeNumber } = episode;
    return this.launch(page, episode, {
      provider: idProvider,
      mediaType: 'episode',
      contentId,
      seasonNumber,
      episodeNumber,
    });
  }

  /** Takes over from what is still on its way; a second press on the same button changes nothing. */
  private async launch(
    page: LaunchPage,
    title: MovieLaunch,
    identity: ContentIdentity,
  ): Promise<void> {
    // The candidate's id is part of the key, so another stream of the same title is a new launch
    // and not a repeat. The object itself serves as the token that isNewest compares by reference.
    const launch = { page, key: `${storageKey(identity)} ${title.candidate.id}` };
    // A repeat is dropped only while the page of the pending launch is mounted. Once that page is
    // gone its launch can open nothing, so the same stream may be started again from elsewhere.
    if (this.state?.key === launch.key && this.state.page.isMounted()) return;
    this.state = launch;
    const isNewest = (): boolean => this.state === launch;
    // Folds "replaced by a newer launch" and "page was left" into one question, which the steps
    // below ask again after each wait.
    const wanting = { router: page.router, isMounted: () => isNewest() && page.isMounted() };
    try {
      const request = await this.prepare(title, identity);
      // Returning here still runs the finally block, which clears the state if no newer launch
      // holds it.
      if (!wanting.isMounted()) return;
      await this.open(wanting, request, { kind: identity.mediaType, detail: title.extra });
    } catch (error) {
      this.tellFailure(wanting, error, identity);
    } finally {
      // A replaced launch may end long after its successor began and must not wipe the successor's
      // state.
      if (isNewest()) this.state = undefined;
    }
  }

  /**
   * Gathers what the player needs before its page opens. The lookups run side by side, so the wait
   * is that of the slowest one.
   */
  private async prepare(
    { candidate, mediaInfo, placeElsewhere, isChosen }: MovieLaunch,
    identity: ContentIdentity,
  ): Promise<PlaybackRequest> {
    const providers = this.ref;
    const hasProfile = (await providers.read(userScopeReaderProvider)()) !== undefined;
    // Only an episode whose stream the viewer didn't pick is checked for being a stopgap; for
    // films and chosen streams the answer is false without a lookup.
    const isUnaskedEpisode = !isChosen && identity.mediaType === 'episode';
    const found = PlaybackRequest.fromCandidate(candidate);
    // The default applies to undefined alone: a kept place of 0 wins over placeElsewhere, which
    // steps in without a profile, without a kept place or when reading it failed. Only that lookup
    // catches its own rejection; if another one rejects, the whole launch ends in tellFailure.
    const [place = placeElsewhere, episode, isStopgap, present] = await Promise.all([
      // A place that can't be read must not keep a film from starting.
      hasProfile ? lookupResumePosition(providers, identity).catch(() => undefined) : undefined,
      hasProfile ? lookupEpisodeMetadata(providers, identity) : undefined,
      isUnaskedEpisode && startsAsStopgap(providers, identity, candidate),
      // The page may have stood open for hours.
      streamRenewal(providers)(found),
    ]);
    // Builds on what the renewal returned, not on the request first made from the candidate.
    const request = PlaybackRequest.copyWith(present, {
      episodeTitle: episode?.name,
      episodeStillUrl: episode?.stillUrl,
    });
    const { year: _, ...shown } = mediaInfo;
    // Without a profile the request carries no identity. The running time comes from the episode's
    // metadata if there is any, else from what is already known of the title.
    const placed = PlaybackRequest.withContext(request, {
      candidateId: candidate.id,
      identity: hasProfile ? identity : undefined,
      resumePosition: place,
      runningTime: episode ? runningTimeOf(episode) : knownRunningTime(providers, identity),
      mediaInfo: { ...shown, overview: mediaInfo.overview ?? '' },
    });
    return { ...placed, isChosen, isStopgap };
  }

  private async open(
    { router, isMounted }: LaunchPage,
    request: PlaybackRequest,
    { kind, detail }: { kind: string; detail: string | undefined },
  ): Promise<void> {
    const providers = this.ref;
    const leases = providers.read(playbackLeaseProvider.notifier);
    const { sourceId } = request;
    const contentKey = PlaybackRequest.sessionKey(request);
    // A refused lease ends the launch quietly: nothing is thrown, so neither a report nor a dialog
    // follows.
    if (!(await leases.beginMainPlayback({ kind, detail, sourceId, contentKey }))) return;
    // The page may have been left, or the launch replaced, while the lease was being claimed. It
    // has to be given back, as no player opens for it.
    if (!isMounted()) {
      await releaseLease(providers);
      return;
    }
    // Nothing is awaited from here to the push, so no newer launch can slip in after the last
    // check.
    providers.read(currentPlaybackProvider.notifier).open(request);
    const surface = providers.read(appSurfaceProvider);
    const prepared = prepareSystemUiForPlayback(providers.read(hostProvider), surface, viewSize);
    reportFailureUnawaited(prepared, 'player_prepare_system_ui');
    // Not awaited, so the launch ends and its state clears once the player page is pushed, not
    // when that page closes.
    void router.push('/player', request);
  }

  private tellFailure({ router, isMounted }: LaunchPage, error: unknown, title: ContentIdentity) {
    const { mediaType: kind, provider: idProvider } = title;
    // Tracking and reporting happen even if the launch was replaced or its page left; only the
    // dialog depends on that.
    trackBootstrapPlaybackFailure(this.ref, error);
    reportHandledError(error, {
      message: `${kind === 'movie' ? 'Movie' : 'Episode'} playback bootstrap failed`,
      fingerprint: ['playback', kind, idProvider],
      tags: {
        error_origin: 'playback',
        playback_kind: kind,
        ...(idProvider && { content_provider: idProvider }),
      },
    });
    if (isMounted()) void showPlaybackLaunchError(router, error);
  }
}

export const playbackLauncherProvider = notifierProvider<Launch | undefined, PlaybackLauncher>(
  PlaybackLauncher,
);

export function showPlaybackLaunchError(router: Router, error: unknown): Promise<void> {
  return showDialog(router, (close) => (
    <PlaybackFailurePanel error={error} onClose={() => close()} />
  ));
}
