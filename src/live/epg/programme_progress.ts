/** How much of a programme is over, from 0 to 1; none while its times say nothing. */
export function programmeProgress(
  start: Date | undefined,
  end: Date | undefined,
  now: Date,
): number | undefined {
  if (!start || !end || end <= start) return undefined;
  const elapsed = now.getTime() - start.getTime();
  return Math.min(Math.max(elapsed / (end.getTime() - start.getTime()), 0), 1);
}
