import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { EpisodeEndOffset } from '../../../core/settings/episode_end_offset.ts';
import { DefaultVideoFit, NextEpisodeTiming } from '../../../core/settings/setting_choices.ts';
import {
  flagMember,
  isJsonObject,
  type JsonObject,
  objectMember,
  optionalText,
  requiredText,
  textMember,
} from '../../../platform/json/json_object.ts';
import { ForceDecoder } from '../../../player/engine/force_decoder.ts';
import type { PlayerWishes } from '../../../player/scaffold/player_inputs.ts';
import { type AppRail, readAppRail } from './app_rail.ts';
import { readAlternates, readRequest } from './stream_orders.ts';

/** What the app wants played, and how; read from the text that it launches with. */
export interface LaunchOrder {
  readonly request: PlaybackRequest;
  /** None for a channel. */
  readonly recovery: JsonObject | undefined;
  readonly alternates: readonly StreamCandidate[];
  readonly wishes: PlayerWishes;
  readonly hasSurroundSound: boolean;
  readonly words: Readonly<Record<string, string>>;
  readonly appRail: AppRail | undefined;
  /** Where the app's loader stands, in milliseconds. */
  readonly loaderFrame: number;
}

export function readLaunchOrder(payload: string): LaunchOrder {
  const json: unknown = JSON.parse(payload);
  if (!isJsonObject(json)) throw new TypeError('A launch is an object');
  const playback = objectMember(json, 'playback');
  const settings = objectMember(json, 'settings');
  const { recovery } = playback;
  const { appRail } = json;
  const request = readRequest(playback);
  return {
    request,
    recovery: isJsonObject(recovery) ? recovery : undefined,
    alternates: readAlternates(json, request),
    wishes: readWishes(settings),
    hasSurroundSound: flagMember(settings, 'surroundSoundEnabled', false),
    words: readWords(objectMember(json, 'l10n')),
    appRail: isJsonObject(appRail) ? readAppRail(appRail) : undefined,
    loaderFrame: Number(objectMember(json, 'handoff')['loaderFrameMicros']) / 1000,
  };
}

function readWishes(settings: JsonObject): PlayerWishes {
  return {
    interfaceLanguage: textMember(settings, 'interfaceLanguage', 'en') === 'fr' ? 'fr' : 'en',
    preferredAudioLanguage: optionalText(settings, 'preferredAudioLanguage'),
    subtitleMode: settings['subtitleMode'] === 'uiOnForeignAudio' ? 'uiOnForeignAudio' : 'off',
    decoder: ForceDecoder.fromText(settings['forceDecoder'], 'auto'),
    videoFit: DefaultVideoFit.fromText(settings['videoFit'], 'fit'),
    autoplay: flagMember(settings, 'autoplayEnabled', true),
    nextEpisodeTiming: NextEpisodeTiming.fromText(settings['nextEpisodeTiming'], 'end'),
    nextEpisodeOffset: EpisodeEndOffset.parse(requiredText(settings, 'nextEpisodeOffset')) ?? {
      value: 60,
      isPercent: false,
    },
  };
}

function readWords(l10n: JsonObject): Readonly<Record<string, string>> {
  return Object.fromEntries(Object.keys(l10n).map((name) => [name, textMember(l10n, name, '')]));
}
