import { EpisodeEndOffset } from '../../core/settings/episode_end_offset.ts';
import {
  type DefaultVideoFit,
  NextEpisodeTiming,
  type SubtitleMode,
} from '../../core/settings/setting_choices.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { PlainData } from '../../platform/host/plain_data.ts';
import type { ForceDecoder } from '../../player/engine/force_decoder.ts';

/** What the viewer wants of a native player. */
export interface NativePlayerSettings {
  readonly interfaceLanguage: OrvyLocale;
  readonly preferredAudioLanguage?: string;
  readonly subtitleMode: SubtitleMode;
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
    }) satisfies PlainData,
};
