/*
 * Translates the stored settings into the wishes a player understands, with a default for each
 * while no settings are there.
 */
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import type { ForceDecoder } from '../engine/force_decoder.ts';
import type { PlayerWishes } from '../scaffold/player_inputs.ts';

/**
 * A decoder preference added to the settings won't compile until it has an entry here.
 */
const DECODERS = {
  auto: 'auto',
  forceHardware: 'hardware',
  forceSoftware: 'software',
} as const satisfies Record<AppSettings['decoderPreference'], ForceDecoder>;

/** What the settings say, or their defaults while they load. */
export function playerWishes(
  settings: AppSettings | undefined,
  interfaceLanguage: OrvyLocale,
): PlayerWishes {
  // Defaults replace only what is null or undefined: an autoplay that was switched off stays
  // false.
  return {
    interfaceLanguage,
    subtitleMode: settings?.subtitleMode ?? 'off',
    decoder: DECODERS[settings?.decoderPreference ?? 'auto'],
    videoFit: settings?.defaultVideoFit ?? 'fit',
    autoplay: settings?.autoplayNextEpisode ?? true,
    nextEpisodeTiming: settings?.nextEpisodeTiming ?? 'end',
    nextEpisodeOffset: settings?.nextEpisodeOffset ?? { value: 60, isPercent: false },
  };
}
