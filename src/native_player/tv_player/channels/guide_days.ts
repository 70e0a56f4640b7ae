import type { GuideProgramme } from '../session/channel_answers.ts';

const DAY_MS = 86_400_000;

interface GuideDay {
  readonly title: string;
  readonly programmes: readonly GuideProgramme[];
}

/** From as many days ago as a channel keeps, to the end of tomorrow. */
export function guideWindow(now: Date, catchupDays: number): { from: Date; to: Date } {
  const dayAfterTomorrow = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 2);
  return { from: new Date(now.getTime() - catchupDays * DAY_MS), to: dayAfterTomorrow };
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
    [format.format(now.getTime() + DAY_MS), words['liveGuideTomorrow']],
  ]);
  for (const programme of programmes) {
    const day = format.format(programme.start);
    const title = special.get(day) ?? day;
    days.set(title, [...(days.get(title) ?? []), programme]);
  }
  return [...days].map(([title, ofDay]) => ({ title, programmes: ofDay }));
}
