import { EpisodeEndOffset } from '../../core/settings/episode_end_offset.ts';
import {
  DefaultVideoFit,
  NextEpisodeTiming,
  type SubtitleMode,
} from '../../core/settings/setting_choices.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import {
  flagMember,
  type JsonObject,
  optionalText,
  requiredText,
} from '../../platform/json/json_object.ts';
import { ForceDecoder } from '../../player/engine/force_decoder.ts';

/** What the viewer wants of a native player. */
export interface NativePlayerSettings {
  readonly interfaceLanguage: OrvyLocale;
  readonly preferredAudioLanguage?: string;
  readonly subtitleMode: SubtitleMode;
  /** That of the app where none is told. */
  readonly subtitleLanguage?: string;
  readonly forceDecoder: ForceDecoder;
  readonly surroundSoundEnabled: boolean;
  readonly autoplayEnabled: boolean;
  readonly nextEpisodeTiming: NextEpisodeTiming;
  readonly nextEpisodeOffset: EpisodeEndOffset;
  readonly userAgent?: string;
  readonly videoFit: DefaultVideoFit;
}

export const NativePlayerSettings = {
  toJson: (settings: NativePlayerSettings) =>
    ({
      interfaceLanguage: settings.interfaceLanguage,
      preferredAudioLanguage: settings.preferredAudioLanguage ?? null,
      subtitleMode: settings.subtitleMode,
      forceDecoder: settings.forceDecoder,
      surroundSoundEnabled: settings.surroundSoundEnabled,
      autoplayEnabled: settings.autoplayEnabled,
      nextEpisodeTiming: NextEpisodeTiming.textOf(settings.nextEpisodeTiming),
      nextEpisodeOffset: EpisodeEndOffset.format(settings.nextEpisodeOffset),
      userAgent: settings.userAgent ?? null,
      videoFit: settings.videoFit,
      subtitleLanguage: settings.subtitleLanguage ?? null,
    }) satisfies Record<keyof NativePlayerSettings, PlainData>,

  fromJson: (json: JsonObject): NativePlayerSettings => ({
    interfaceLanguage: json['interfaceLanguage'] === 'fr' ? 'fr' : 'en',
    preferredAudioLanguage: optionalText(json, 'preferredAudioLanguage'),
    subtitleMode: json['subtitleMode'] === 'uiOnForeignAudio' ? 'uiOnForeignAudio' : 'off',
    subtitleLanguage: optionalText(json, 'subtitleLanguage'),
    forceDecoder: ForceDecoder.fromText(json['forceDecoder'], 'auto'),
    surroundSoundEnabled: flagMember(json, 'surroundSoundEnabled', false),
    autoplayEnabled: flagMember(json, 'autoplayEnabled', true),
    nextEpisodeTiming: NextEpisodeTiming.fromText(json['nextEpisodeTiming'], 'end'),
    nextEpisodeOffset: EpisodeEndOffset.parse(requiredText(json, 'nextEpisodeOffset')) ?? {
      value: 60,
      isPercent: false,
    },
    userAgent: optionalText(json, 'userAgent'),
    videoFit: DefaultVideoFit.fromText(json['videoFit'], 'fit'),
  }),
};
