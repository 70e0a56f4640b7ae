/*
 * Derives a native player's settings from those of the app and the interface language; as long as
 * the app's are undefined, surround sound is off and no user agent is given.
 */
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { playerWishes } from '../../player/page/player_wishes.ts';
import type { NativePlayerSettings } from '../payload/native_player_settings.ts';

/** What the settings say, or their defaults while they load. */
export function nativePlayerSettings(
  settings: AppSettings | undefined,
  interfaceLanguage: OrvyLocale,
): NativePlayerSettings {
  return {
    ...playerWishes(settings, interfaceLanguage),
    surroundSoundEnabled: settings?.surroundSoundEnabled ?? false,
    userAgent: settings?.userAgent,
  };
}
