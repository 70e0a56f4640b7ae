/*
 * Turns the two stored settings for the next episode into one choice of three, and a choice back
 * into the settings to save.
 */
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';

type NextEpisodeSettings = Pick<AppSettings, 'autoplayNextEpisode' | 'nextEpisodeTiming'>;

const choices = enumeration('NextEpisodeChoice', ['atEnd', 'beforeEnd', 'off']);
export type NextEpisodeChoice = ValueOf<typeof choices>;

/** When the next episode starts by itself: two settings, of which people make one choice. */
export const NextEpisodeChoice = {
  ...choices,

  of({ autoplayNextEpisode, nextEpisodeTiming }: NextEpisodeSettings): NextEpisodeChoice {
    if (!autoplayNextEpisode) return 'off';
    // Any timing other than "beforeEnd" counts as the end, so a choice always comes out.
    return nextEpisodeTiming === 'beforeEnd' ? 'beforeEnd' : 'atEnd';
  },

  settingsOf(choice: NextEpisodeChoice): Partial<NextEpisodeSettings> {
    // The timing is left out, so switching off asks for no change to it.
    if (choice === 'off') return { autoplayNextEpisode: false };
    // The choice "atEnd" is stored under another word, "end".
    const nextEpisodeTiming = choice === 'atEnd' ? 'end' : 'beforeEnd';
    return { autoplayNextEpisode: true, nextEpisodeTiming };
  },

  label({ settings }: OrvyL10n, choice: NextEpisodeChoice): string {
    return { atEnd: settings.atEnd, beforeEnd: settings.beforeEnd, off: settings.neverNext }[
      choice
    ];
  },
};
