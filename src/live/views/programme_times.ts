import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { timeOfDay } from '../../core/texts/time_of_day.ts';
import type { EpgProgramme } from '../epg/epg_programme.ts';

/** What stands before a title, "20:00–21:30 · "; nothing when one of the times is missing. */
export function programmeTimeLabel(
  start: Date | undefined,
  end: Date | undefined,
  locale: OrvyLocale,
): string {
  return start && end ? `${timeOfDay(start, locale)}–${timeOfDay(end, locale)} · ` : '';
}

/** For a programme by itself, "20:00 - 21:30". */
export function programmeTimeRange({ start, end }: EpgProgramme, locale: OrvyLocale): string {
  return `${timeOfDay(start, locale)} - ${timeOfDay(end, locale)}`;
}
