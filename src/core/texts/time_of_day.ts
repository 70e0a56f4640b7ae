import type { OrvyLocale } from './orvy_locale.ts';

// Lists write hundreds of times, and making one of these takes longer than all of them. Not at the start: the
// first one takes longest.
const formats = new Map<OrvyLocale, Intl.DateTimeFormat>();

/** Hour and minute in the user's time zone, as the language writes them; in 24 hours where the device does. */
export function timeOfDay(time: Date, locale: OrvyLocale): string {
  const format = formats.get(locale) ?? formatIn(locale);
  formats.set(locale, format);
  // A kept format would stay in the zone of its first day.
  return format.format(time.getTime() - time.getTimezoneOffset() * 60_000);
}

function formatIn(locale: OrvyLocale): Intl.DateTimeFormat {
  const { hour12 } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions();
  return new Intl.DateTimeFormat(locale, {
    timeZone: 'UTC',
    minute: '2-digit',
    ...(hour12 === false ? { hour: '2-digit', hourCycle: 'h23' } : { hour: 'numeric' }),
  });
}
