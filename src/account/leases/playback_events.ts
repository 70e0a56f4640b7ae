/*
 * Turns playbacks into analytics events of the category `playback`. A started playback becomes a
 * label and a callback, and nothing is sent until the tracker calls that callback; a failure is
 * sent at once. Both ways look the source up in the loaded source list to put its type first in
 * the name.
 */
import { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { AnalyticsEvent } from '../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../core/analytics/analytics_service.ts';
import type { TrackedContent } from '../../core/analytics/playback_analytics_tracker.ts';
import { playbackAnalyticsTrackerProvider } from '../../core/analytics/playback_analytics_tracker_provider.ts';
import { recordFirstPlay } from '../../core/analytics/record_first_play.ts';
import type { Reader, Ref } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';

export interface MainPlayback {
  /** "live", "movie", "episode" or "vod". */
  readonly kind: string;
  readonly sourceId?: string;
  /** Tells playbacks apart. */
  readonly contentKey?: string;
  /** Where the playback was started from. */
  readonly detail?: string;
}

/** What the statistics hear of a playback, once it really plays. */
export function trackedContentOf(
  ref: Ref,
  { kind, sourceId, contentKey, detail }: MainPlayback,
): TrackedContent {
  // Looked up when the content is built, so label and event keep this type even if the sources
  // change before the first play. A live playback from an xtream source with detail `tv` gives the
  // label `xtream:live` and the event name `xtream:live:tv`.
  const type = sourceTypeForId(ref, sourceId);
  const label = `${type ?? 'unknown'}:${kind}`;
  return {
    label,
    key: contentKey,
    onFirstPlay() {
      // Has to be read when the callback runs: only then does the tracker tell whether a start was
      // already counted. A switch doesn't count as a first play.
      const isSwitch = ref.read(playbackAnalyticsTrackerProvider).startCallbackFired;
      const name = detail ? `${label}:${detail}` : label;
      trackPlayback(ref, isSwitch ? 'switch' : 'start', name);
      if (!isSwitch) void recordFirstPlay(ref, type);
    },
  };
}

export function trackPlaybackFailure(
  providers: Reader,
  { identity, isLive, sourceId }: PlaybackRequest,
  kind: PlaybackFailureKind,
): void {
  const type = sourceTypeForId(providers, sourceId) ?? 'unknown';
  // The identity's own media type wins; without an identity only live and vod can be told apart.
  const mediaType = identity?.mediaType ?? (isLive ? 'live' : 'vod');
  trackPlayback(providers, 'fail', `${type}:${mediaType}:${PlaybackFailureKind.textOf(kind)}`);
}

function trackPlayback(providers: Reader, action: string, name: string): void {
  providers.read(analyticsServiceProvider).trackEvent(new AnalyticsEvent('playback', action, name));
}

/**
 * Undefined while the sources aren't loaded, and for a missing or unlisted id; the callers write
 * `unknown` then.
 */
function sourceTypeForId(providers: Reader, sourceId: string | undefined): string | undefined {
  const { value: sources } = providers.read(sourcesNotifierProvider);
  return sources?.find(({ id }) => id === sourceId)?.type;
}
