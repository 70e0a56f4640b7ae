/*
 * Connects the host of a native player with the app. What the player is started with, such as
 * settings, words, players and the clock, is watched and passed down; what it asks or reports
 * later goes through callbacks that turn to the providers when they are called. A lease
 * accompanies the playback: it moves with a changed request, rests when the player does, and is
 * given up when the page is left.
 */
import { useEffect, useMemo } from 'react';
import { streamRenewal } from '../../catalog/discovery/renew_stream.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { playNextEpisode, playPreviousEpisode } from '../../catalog/episodes/resolve_episode.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { LiveTuningPlaceholder } from '../../live/views/live_tuning_placeholder.tsx';
import { useErrorSnackBar } from '../../orvy_design/pages/use_error_snack_bar.ts';
import { TAB_ROOTS } from '../../platform/navigator/go_or_push_location.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { showPlaybackLaunchError } from '../../player/launch/playback_launcher.tsx';
import { leavePlayback } from '../../player/page/leave_playback.ts';
import { PlaybackLeaseHolder } from '../../player/page/playback_lease_holder.ts';
import { playbackReports } from '../../player/page/playback_reports.ts';
import { offerOthersOf, sourceAnswers } from '../../player/page/source_answers.ts';
import { trackLanguagesProvider } from '../../player/page/track_languages.ts';
import { showEpisodePicker } from '../../player/pickers/episode_picker.tsx';
import { NativePlayerHost } from '../host/native_player_host.tsx';
import { nativeLiveAnswers } from '../live/native_live_answers.ts';
import { nativePlayersProvider } from '../native_players.ts';
import { buildNativeAppRailSpec } from '../rail/native_app_rail.ts';
import { nativeViewerProvider } from '../recovery/recover_native_playback.ts';
import { episodeSubtitleLine, nativeUpNextInfo } from './episode_lines.ts';
import { nativePlayerLabels } from './native_player_labels.ts';
import { nativePlayerSettings } from './native_player_settings.ts';

/** Gives the driver of a native player all that it needs of the app. */
export function NativePlayerPage({ request }: { request: PlaybackRequest }) {
  const providers = useProviders();
  const router = useRouter();
  const settings = useProvider(appSettingsProvider).value;
  const locale = useProvider(appLocaleProvider);
  const candidates = useProvider(streamCandidatesProvider);
  // The notifier itself is only read. The list watched above is what renders the page again, and
  // so has the alternates below worked out anew when the candidates change.
  const offered = providers.read(streamCandidatesProvider.notifier);
  // One holder has to last through all renderings, as the callbacks and the cleanup below must act
  // on the same lease.
  const lease = useMemo(() => new PlaybackLeaseHolder(providers), [providers]);
  // Covers a page that goes away without exit or navigateTo. After those two it runs as well, so
  // the holder has to bear being left twice.
  useEffect(() => () => lease.leave(), [lease]);

  // Shared by both ways out, and called before the router moves, while the page is still there.
  const leave = (): void => {
    lease.leave();
    leavePlayback(providers);
  };
  const exit = (): void => {
    leave();
    // If there is no page below to go back to, pop says so and home is opened.
    if (!router.pop()) router.go('/home');
  };
  // Those that a film has left behind are nothing for a channel.
  const others = request.isLive ? [] : candidates;
  const renewStream = streamRenewal(providers);
  const { onTryAnotherSource, onNextCandidate } = sourceAnswers(others, router, 'tv', renewStream);

  // The hooks inside the inputs run with every rendering. They have to keep their order and must
  // not move into a callback or behind a condition.
  return (
    <NativePlayerHost
      liveBackdrop={request.isLive && <LiveTuningPlaceholder />}
      inputs={{
        request,
        alternates: request.isLive ? [] : offered.withPlaying(),
        settings: {
          ...nativePlayerSettings(settings, locale),
          ...useProvider(trackLanguagesProvider),
        },
        labels: nativePlayerLabels(locale, useProvider(isSignedInProvider)),
        players: useProvider(nativePlayersProvider),
        now: useProvider(clockProvider),
        startTimer: useProvider(timerProvider),
        // An inactive document's timeline has null for its time, which becomes 0 here.
        frameTime: () => Number(document.timeline.currentTime ?? 0),
        ...playbackReports(providers),
        onExit: exit,
        // The other sources are offered for the changed request before the lease moves. The move
        // is returned, so the host can wait for its end.
        onRequestChanged(changed) {
          offerOthersOf(providers, changed);
          return lease.move(changed);
        },
        onRest: () => lease.rest(),
        // The page is left first: with the error already open, the pop in exit would meet the
        // error and not the player.
        onRefused(error) {
          exit();
          void showPlaybackLaunchError(router, error);
        },
        onCatchupFailed: useErrorSnackBar(),
        navigateTo(path) {
          leave();
          // A tab root is gone to directly, with nothing to pop before.
          if (TAB_ROOTS.includes(path)) {
            router.go(path);
            return;
          }
          // The player's page is taken away before the new one comes, so that Back from there
          // doesn't lead into a playback that was already left.
          router.pop();
          void router.push(path);
        },
        // The user is read at the time of the call and not of the rendering. With nobody there,
        // undefined is passed on, which makes the viewer be forgotten.
        rememberViewer: async () =>
          providers
            .read(nativeViewerProvider)
            .remember(await providers.read(userScopeReaderProvider)()),
        alternatesFor: (episode) => providers.read(episodeCandidateCacheProvider).peek(episode),
        renewStream,
        // From here on the callbacks get the request that the player has now, which after a change
        // of episode is no longer the one this page was rendered with.
        subtitleLineFor: (played) => episodeSubtitleLine(providers, played),
        upNextInfo: (played, next) => nativeUpNextInfo(providers, played, next),
        resolveNextEpisode: (played) => playNextEpisode(providers, played),
        resolvePreviousEpisode: (played) => playPreviousEpisode(providers, played),
        pickEpisode: (played) => showEpisodePicker(router, played),
        pickAnotherSource: onTryAnotherSource,
        nextUntriedCandidate: onNextCandidate,
        liveAnswers: nativeLiveAnswers(providers),
        buildAppRail: request.isLive ? () => buildNativeAppRailSpec(providers) : undefined,
      }}
    />
  );
}
