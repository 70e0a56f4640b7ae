import type { OrvyLocale } from './orvy_locale.ts';

/** Hour and minute in the user's time zone, as the language writes them; in 24 hours where the device does. */
export function timeOfDay(time: Date, locale: OrvyLocale): string {
  const { hour12 } = new Intl.DateTimeFormat(undefined, { hour: 'numeric' }).resolvedOptions();
  return time.toLocaleTimeString(locale, {
    minute: '2-digit',
    ...(hour12 === false ? { hour: '2-digit', hourCycle: 'h23' } : { hour: 'numeric' }),
  });
}
