import type { GuideProgramme } from '../session/channel_answers.ts';

const DAY_MS = 86_400_000;

interface GuideDay {
  readonly title: string;
  readonly programmes: readonly GuideProgramme[];
}

/** From as many days ago as a channel keeps, to the end of tomorrow. */
export function guideWindow(now: Date, catchupDays: number): { from: Date; to: Date } {
  return { from: new Date(now.getTime() - catchupDays * DAY_MS), to: beginOfDay(now, 2) };
}

/** Whether a channel can still play a programme that is over: not if it began before the archive does. */
export function isInArchive(
  { start, end }: GuideProgramme,
  now: Date,
  catchupDays: number,
): boolean {
  return end <= now && start >= guideWindow(now, catchupDays).from;
}

/** A day in which the clocks change has other than 24 hours. */
function beginOfDay(now: Date, daysLater: number): Date {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() + daysLater);
}

/** The programmes under the day that each begins on. */
export function guideDays(
  programmes: readonly GuideProgramme[],
  now: Date,
  words: Readonly<Record<string, string>>,
): readonly GuideDay[] {
  const days = new Map<string, GuideProgramme[]>();
  const format = new Intl.DateTimeFormat(words['appLocaleTag'], {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
  });
  const special = new Map([
    [format.format(now), words['liveGuideToday']],
    [format.format(beginOfDay(now, 1)), words['liveGuideTomorrow']],
  ]);
  for (const programme of programmes) {
    const day = format.format(programme.start);
    const title = special.get(day) ?? day;
    days.set(title, [...(days.get(title) ?? []), programme]);
  }
  return [...days].map(([title, ofDay]) => ({ title, programmes: ofDay }));
}
