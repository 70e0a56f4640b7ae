import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { timeOfDay } from '../../core/texts/time_of_day.ts';
import { cleanDisplayText } from '../catalog/channel_labels.ts';
import type { EpgProgramme } from '../epg/epg_programme.ts';

/** For lists, "20:00–21:30"; none when one of the times is missing. */
export function programmeClockRange(
  start: Date | undefined,
  end: Date | undefined,
  locale: OrvyLocale,
): string | undefined {
  return start && end && `${timeOfDay(start, locale)}–${timeOfDay(end, locale)}`;
}

/** For a programme by itself, "20:00 - 21:30". */
export function programmeTimeRange({ start, end }: EpgProgramme, locale: OrvyLocale): string {
  return `${timeOfDay(start, locale)} - ${timeOfDay(end, locale)}`;
}

/** "20:00–21:30 · The News" */
export function timedTitle(
  title: string,
  start: Date | undefined,
  end: Date | undefined,
  locale: OrvyLocale,
): string {
  const range = programmeClockRange(start, end, locale);
  return range ? `${range} · ${cleanDisplayText(title)}` : cleanDisplayText(title);
}
