/*
 * Adds two settings to the player's wishes and converts them all to JSON and back. The two
 * directions are a pair, and some names differ from the fields: autoplay is written as
 * autoplayEnabled, decoder as forceDecoder. A name changed in one direction has to change in the
 * other, or the setting would be lost on the way.
 */
import { EpisodeEndOffset } from '../../core/settings/episode_end_offset.ts';
import { DefaultVideoFit, NextEpisodeTiming } from '../../core/settings/setting_choices.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import {
  flagMember,
  type JsonObject,
  optionalText,
  requiredText,
} from '../../platform/json/json_object.ts';
import { ForceDecoder } from '../../player/engine/force_decoder.ts';
import type { PlayerWishes } from '../../player/scaffold/player_inputs.ts';

/** What the viewer wants of a native player. */
export interface NativePlayerSettings extends PlayerWishes {
  readonly surroundSoundEnabled: boolean;
  readonly userAgent?: string;
}

export const NativePlayerSettings = {
  // Optional settings are written as null, so the set of keys stays the same. Their order here
  // reaches the text, which a test compares whole.
  toJson: (settings: NativePlayerSettings) =>
    ({
      interfaceLanguage: settings.interfaceLanguage,
      preferredAudioLanguage: settings.preferredAudioLanguage ?? null,
      subtitleMode: settings.subtitleMode,
      forceDecoder: settings.decoder,
      surroundSoundEnabled: settings.surroundSoundEnabled,
      autoplayEnabled: settings.autoplay,
      nextEpisodeTiming: NextEpisodeTiming.textOf(settings.nextEpisodeTiming),
      nextEpisodeOffset: EpisodeEndOffset.format(settings.nextEpisodeOffset),
      userAgent: settings.userAgent ?? null,
      videoFit: settings.videoFit,
      subtitleLanguage: settings.subtitleLanguage ?? null,
    }) satisfies PlainData,

  // An interface language other than 'fr' is read as 'en', and an unknown subtitle mode as 'off'.
  // The offset is asked for as a required text; the 60 steps in when that text can't be parsed.
  fromJson: (json: JsonObject): NativePlayerSettings => ({
    interfaceLanguage: json['interfaceLanguage'] === 'fr' ? 'fr' : 'en',
    preferredAudioLanguage: optionalText(json, 'preferredAudioLanguage'),
    subtitleMode: json['subtitleMode'] === 'uiOnForeignAudio' ? 'uiOnForeignAudio' : 'off',
    subtitleLanguage: optionalText(json, 'subtitleLanguage'),
    decoder: ForceDecoder.fromText(json['forceDecoder'], 'auto'),
    surroundSoundEnabled: flagMember(json, 'surroundSoundEnabled', false),
    autoplay: flagMember(json, 'autoplayEnabled', true),
    nextEpisodeTiming: NextEpisodeTiming.fromText(json['nextEpisodeTiming'], 'end'),
    nextEpisodeOffset: EpisodeEndOffset.parse(requiredText(json, 'nextEpisodeOffset')) ?? {
      value: 60,
      isPercent: false,
    },
    userAgent: optionalText(json, 'userAgent'),
    videoFit: DefaultVideoFit.fromText(json['videoFit'], 'fit'),
  }),
};
