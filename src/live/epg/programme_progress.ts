/** How much of a programme is over, from 0 to 1; none while its times are missing or make no sense. */
export function programmeProgress(
  start: Date | undefined,
  end: Date | undefined,
  now: Date,
): number | undefined {
  if (!start || !end || end <= start) return undefined;
  const length = secondsBetween(start, end);
  return length === 0 ? undefined : Math.min(1, Math.max(0, secondsBetween(start, now) / length));
}

function secondsBetween(from: Date, to: Date): number {
  return Math.trunc((to.getTime() - from.getTime()) / 1000);
}
