/*
 * Builds the message with which a playback starts in a native player. The request becomes the
 * playback part, and streams, settings and rail go through converters of their own. The result is
 * an object, not yet text: the rail's looks may hold Real numbers, so jsonText is what has to
 * write it.
 */
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import { isEpisodePlayback } from '../../catalog/episodes/listed_episode.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { alternateJson } from './alternate_json.ts';
import type { JsonValue } from './json_text.ts';
import { NativeAppRailSpec } from './native_app_rail_spec.ts';
import { NativePlayerSettings } from './native_player_settings.ts';
import { recoveryJson } from './recovery_json.ts';
import { StreamProtocolTexts } from './stream_protocol_texts.ts';

/**
 * Sent in the payload and repeated in the expected texts of the tests, which have to change along
 * with it.
 */
const SCHEMA_VERSION = 12;

export interface NativeLaunch {
  readonly request: PlaybackRequest;
  /** Shown below the title. */
  readonly subtitle?: string;
  readonly alternates: readonly StreamCandidate[];
  readonly settings: NativePlayerSettings;
  /** The words of the native player. */
  readonly labels: Readonly<Record<string, string>>;
  /**
   * When undefined, its key is missing from the text, unlike the subtitle, which is written as
   * null.
   */
  readonly appRail?: NativeAppRailSpec;
  /** Where the app's loader stands, in milliseconds: the native one goes on from there. */
  readonly loaderFrame: number;
}

/** All that a native player learns of a playback. */
export function buildLaunchPayload(sessionId: string, launch: NativeLaunch) {
  const { request, subtitle, alternates, settings, labels, appRail, loaderFrame } = launch;
  // The loader's frame goes out in whole microseconds: 1.5 becomes 1500, and anything finer is cut
  // off.
  return {
    sessionId,
    schemaVersion: SCHEMA_VERSION,
    playback: playbackJson(request, subtitle),
    alternates: alternates.map(alternateJson),
    settings: NativePlayerSettings.toJson(settings),
    l10n: labels,
    appRail: appRail && NativeAppRailSpec.toJson(appRail),
    handoff: { loaderFrameMicros: Math.trunc(loaderFrame * 1000) },
  } satisfies JsonValue;
}

function playbackJson(request: PlaybackRequest, subtitle: string | undefined) {
  const { url, origin, title, isLive, protocol, headers, startHeld } = request;
  // The zap, guide, browse and history switches all follow isLive, and startHeld passes for a live
  // request alone.
  return {
    url: url.toString(),
    origin: StreamOrigin.toJson(origin),
    title,
    subtitle: subtitle ?? null,
    isLive,
    protocol: StreamProtocolTexts.textOf(protocol),
    headers,
    resumeMs: wholeMilliseconds(request.resumePosition),
    runningTimeMs: wholeMilliseconds(request.runningTime),
    candidateId: request.candidateId ?? null,
    sourceId: request.sourceId ?? null,
    posterUrl: null,
    isEpisode: isEpisodePlayback(request),
    recovery: recoveryJson(request),
    liveZapEnabled: isLive,
    liveGuideEnabled: isLive,
    liveBrowseEnabled: isLive,
    liveZapHistoryEnabled: isLive,
    startHeld: isLive && startHeld,
  };
}

/**
 * Cuts the fraction off: 1999.9 gives 1999. Undefined becomes null while 0 stays 0, so the very
 * beginning can be told from an unknown place.
 */
export function wholeMilliseconds(time: number | undefined): number | null {
  return time === undefined ? null : Math.trunc(time);
}
