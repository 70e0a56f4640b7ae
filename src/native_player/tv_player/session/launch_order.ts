/*
 * Parses the launch text once and splits it into what to play, the other streams, the settings,
 * the translated words and the app's rail. The session reads it in its constructor, so a text that
 * is no JSON object throws there and no session comes about. What plays is read first, because the
 * alternates borrow from it.
 */
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import {
  isJsonObject,
  type JsonObject,
  objectMember,
  textMember,
} from '../../../platform/json/json_object.ts';
import { NativePlayerSettings } from '../../payload/native_player_settings.ts';
import { type AppRail, readAppRail } from './app_rail.ts';
import { readAlternates, readRequest } from './stream_orders.ts';

/** What the app wants played, and how; read from the text that it launches with. */
export interface LaunchOrder {
  readonly request: PlaybackRequest;
  /** None for a channel. */
  readonly recovery: JsonObject | undefined;
  readonly alternates: readonly StreamCandidate[];
  readonly wishes: NativePlayerSettings;
  /**
   * Translated texts by name; a name that the app didn't send gives undefined.
   */
  readonly words: Readonly<Record<string, string>>;
  readonly appRail: AppRail | undefined;
  /** Where the app's loader stands, in milliseconds. */
  readonly loaderFrame: number;
}

export function readLaunchOrder(payload: string): LaunchOrder {
  const json: unknown = JSON.parse(payload);
  if (!isJsonObject(json)) throw new TypeError('A launch is an object');
  const playback = objectMember(json, 'playback');
  // Kept as loose JSON beside the request, since it is later written out again with the viewer's
  // place.
  const { recovery } = playback;
  const { appRail } = json;
  // Must come before the alternates, which take their title, live flag and episodes from this
  // request.
  const request = readRequest(playback);
  // The loader's frame arrives in microseconds: 2500000 becomes 2500 milliseconds.
  return {
    request,
    recovery: isJsonObject(recovery) ? recovery : undefined,
    alternates: readAlternates(json, request),
    wishes: NativePlayerSettings.fromJson(objectMember(json, 'settings')),
    words: readWords(objectMember(json, 'l10n')),
    appRail: isJsonObject(appRail) ? readAppRail(appRail) : undefined,
    loaderFrame: Number(objectMember(json, 'handoff')['loaderFrameMicros']) / 1000,
  };
}

function readWords(l10n: JsonObject): Readonly<Record<string, string>> {
  // Each name is kept, even if its value is no text.
  return Object.fromEntries(Object.keys(l10n).map((name) => [name, textMember(l10n, name, '')]));
}
