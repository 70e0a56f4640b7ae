import type { OrvyL10n } from './orvy_l10n.ts';

const UNITS = [
  ['day', 86_400_000],
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const;

/** How long ago a time was, in the largest unit that it fills: "5 minutes ago". */
export function timeAgo(time: Date, now: Date, { localeName, common }: OrvyL10n): string {
  const passedMs = now.getTime() - time.getTime();
  const found = UNITS.find(([, unitMs]) => passedMs >= unitMs);
  if (!found) return common.momentAgo;
  const [unit, unitMs] = found;
  return new Intl.RelativeTimeFormat(localeName).format(-Math.floor(passedMs / unitMs), unit);
}
