/*
 * Turns the app's settings, language, surface and lists into the inputs of a player, and carries
 * back what it plays. One lease holder accompanies the playback: a changed request moves it, a
 * rest lets it go, and the way out ends it. The same component serves as a page of its own and as
 * part of the live page, which differ in how they are left and in who hears of full screen.
 */
import { useEffect, useMemo } from 'react';
import { streamRenewal } from '../../catalog/discovery/renew_stream.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import {
  liveFullscreenExitProvider,
  liveFullscreenProvider,
} from '../../live/channels/live_fullscreen.ts';
import { viewSize } from '../../orvy_design/layout/view_size.ts';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { PlayerScaffold } from '../layout/player_scaffold.tsx';
import { episodeAnswers } from './episode_answers.ts';
import { leavePlayback } from './leave_playback.ts';
import { liveAnswers } from './live_answers.ts';
import { PlaybackLeaseHolder } from './playback_lease_holder.ts';
import { playbackReports } from './playback_reports.ts';
import { playerWishes } from './player_wishes.ts';
import { offerOthersOf, sourceAnswers } from './source_answers.ts';
import { trackLanguagesProvider } from './track_languages.ts';
import { useLiveChannelLists } from './use_live_channel_lists.tsx';

interface InAppPlayerPageProps {
  readonly request: PlaybackRequest;
  /** Part of the live page, which stays when the player ends. */
  readonly embedded?: boolean;
  /**
   * Wanted twice: by the player itself and by the hook that supplies the channel lists.
   */
  readonly openLivePickerOnStart?: boolean;
}

/** Gives the player all that it needs of the app, and tells the app what it plays. */
export function InAppPlayerPage(props: InAppPlayerPageProps) {
  const { request, embedded = false, openLivePickerOnStart = false } = props;
  const providers = useProviders();
  const router = useRouter();
  const showMessage = useAppSnackBar();
  const settings = useProvider(appSettingsProvider).value;
  const locale = useProvider(appLocaleProvider);
  const surface = useProvider(appSurfaceProvider);
  const candidates = useProvider(streamCandidatesProvider);
  // Kept from render to render, because the holder puts the moves in order; a new one each time
  // would know nothing of a lease already asked for.
  const lease = useMemo(() => new PlaybackLeaseHolder(providers), [providers]);
  // Covers the ways out that do not pass through exit below. After exit it runs as well, so
  // leaving twice must do no harm.
  useEffect(() => () => lease.leave(), [lease]);

  // Used by exit and by the embedded player's own setter, so both write the same flag.
  const setLiveFullscreen = (isFullscreen: boolean): void =>
    providers.read(liveFullscreenProvider.notifier).set(isFullscreen);
  // The lease and the app's current playback are let go before any navigation. An embedded player
  // has no page to close and only ends full screen; otherwise the page is popped, or home is
  // opened when there is nothing to go back to.
  const exit = (): void => {
    lease.leave();
    leavePlayback(providers);
    if (embedded) setLiveFullscreen(false);
    else if (!router.pop()) router.go('/home');
  };

  // The order of the spreads counts, since a later one replaces props of the same name. Some
  // values come from hooks called right here, so these calls must not become conditional;
  // spreading false, as for a channel's sources, adds nothing.
  return (
    <PlayerScaffold
      request={request}
      host={useProvider(hostProvider)}
      surface={surface}
      now={useProvider(clockProvider)}
      startTimer={useProvider(timerProvider)}
      viewSize={viewSize}
      showMessage={showMessage}
      layers={router}
      {...playerWishes(settings, locale)}
      {...useProvider(trackLanguagesProvider)}
      {...playbackReports(providers)}
      // Those that a film has left behind are nothing for a channel.
      {...(!request.isLive && sourceAnswers(candidates, router, surface, streamRenewal(providers)))}
      {...episodeAnswers(providers, router)}
      {...liveAnswers(providers)}
      {...useLiveChannelLists({ request, embedded, openLivePickerOnStart })}
      onExit={exit}
      onRequestChanged={(changed) => {
        // Comes before the move and does not wait for it. The promise of the move is returned, so
        // the player learns when the lease is refused because another device plays.
        offerOthersOf(providers, changed);
        return lease.move(changed);
      }}
      onRest={() => lease.rest()}
      embedded={embedded}
      openLivePickerOnStart={openLivePickerOnStart}
      {...(embedded && {
        liveFullscreenFlagSetter: setLiveFullscreen,
        // Only an embedded player is told to leave full screen from outside; elsewhere this input
        // and the setter stay unset.
        exitFullscreenRequests: (listener) =>
          providers.read(liveFullscreenExitProvider).listen(listener),
      })}
    />
  );
}
