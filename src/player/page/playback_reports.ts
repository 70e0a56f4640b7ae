/*
 * Turns what a player reports into calls on the lease notifier, the progress recorder, the history
 * elsewhere and the settings. Providers are read when an event arrives, not when the callbacks are
 * made. Saving progress or the picture's fit isn't awaited, so playback goes on meanwhile and a
 * failure is reported under its label. The three callbacks left out of the type are for the caller
 * to add.
 */
import { playbackLeaseProvider } from '../../account/leases/playback_lease_notifier.ts';
import { simklApiProvider } from '../../account/simkl/simkl_api.ts';
import { playbackProgressRecorderProvider } from '../../account/watching/playback_progress_recorder.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { PlaybackReports } from '../scaffold/player_inputs.ts';

/** Hands on what a player tells to those who keep it. */
export function playbackReports(
  providers: Reader,
): Omit<PlaybackReports, 'onExit' | 'onRequestChanged' | 'onRest'> {
  // Read afresh for each event, so the callbacks hold no notifier of their own.
  const leases = () => providers.read(playbackLeaseProvider.notifier);
  return {
    onHeartbeat: () => leases().heartbeatMainLease(),
    onProgress(request, progress) {
      const recorded = providers.read(playbackProgressRecorderProvider).record(request, progress);
      reportFailureUnawaited(recorded, 'player_record_progress');
    },
    onPaused({ identity }, position, duration) {
      // A guest has no history anywhere else.
      if (!identity || !providers.read(isSignedInProvider)) return;
      void providers
        .read(simklApiProvider)
        .scrobblePause(identity, percentSeen(position, duration));
    },
    onPlayingChanged: (isPlaying) => leases().setPlaying(isPlaying),
    onFailure: (request, kind) => leases().reportFailure(request, kind),
    // The player says when it is hidden, the lease wants to know when it is visible, hence the
    // negation.
    onBackgroundChanged: (isInBackground) => leases().setForeground(!isInBackground),
    onVideoFitChanged(fit) {
      const saved = providers.read(appSettingsProvider.notifier).setDefaultVideoFit(fit);
      reportFailureUnawaited(saved, 'player_save_fit');
    },
    onLiveChannelSwitched: (request) =>
      leases().switchLiveChannel(request.sourceId, PlaybackRequest.sessionKey(request)),
  };
}

/** In whole seconds, so that the figure suits what is shown. */
function percentSeen(position: number, duration = 0): number {
  // Times come in milliseconds: 59,900 of 120,400 become 59 and 120 seconds, which gives 49
  // percent.
  const [seen, whole] = [position, duration].map((time) => Math.floor(time / 1000));
  // An unknown duration counts as 0 and ends here, before anything is divided by it.
  if (!seen || !whole) return 0;
  // A position past the end still gives 100.
  return Math.round(Math.min(100, (seen / whole) * 100));
}
