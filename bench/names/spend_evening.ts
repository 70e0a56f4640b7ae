/*
 * Leads one viewer through a home's titles and records each press that counts, with what it was
 * meant to start beside what did start. Three rounds follow each other: the titles of the evening,
 * the series with a missing episode, and the spare titles whose stream dies. The same viewer goes
 * through all of them, so the order of steps matters: a Resume or a next episode is asked about
 * whatever was played right before it. The caller judges the presses.
 */
import type { Question } from './ask_home.ts';
import { type EveningHome, type EveningTitle, MISSING_EPISODE } from './evening_homes.ts';
import { EveningViewer, type Started } from './evening_viewer.ts';
import type { ListedTitle } from './name_table.ts';
import type { TranslatedTitle } from './title_list.ts';

/**
 * The missing episode can't be what starts, so the one behind it is expected wherever the viewer
 * has come past the gap.
 */
const AFTER_IT = MISSING_EPISODE + 1;

/** One press on a button that plays, and what it was meant to start. */
export interface Press extends Question {
  /** The kind of step that it was. */
  readonly what: string;
  /** The language in which it must start. */
  readonly spoken: string;
  readonly started: Started;
  /** What mustn't start again. */
  readonly failed?: number;
}

/** Lives through an evening with all titles of a home, and comes back to its series on the next day. */
export async function spendEvening(
  home: EveningHome,
  titles: readonly ListedTitle[],
): Promise<readonly Press[]> {
  const { code } = home.viewer;
  const viewer = await EveningViewer.start(home, titles, code);
  const presses: Press[] = [];
  const press = async (
    what: string,
    title: TranslatedTitle,
    spoken: string,
    start: (question: Question) => Promise<Started>,
    episode?: number,
  ): Promise<void> => {
    // A film gets no season, and the caller checks the episode just where there is one. A series
    // without a given episode is expected to start with the first of season 1.
    const number = title.kind === 'series' ? { season: 1, episode: episode ?? 1 } : {};
    const question = { title: title.for(code), ...number };
    presses.push({ ...question, what, spoken, started: await start(question) });
  };
  const open = (what: string, title: TranslatedTitle, isPatient: boolean) =>
    press(what, title, code, (question) => viewer.play(question, { isPatient }));

  /** Every second title goes on in a version that was chosen by hand. */
  const choose = async ({ title }: EveningTitle, turn: number): Promise<string> => {
    // Odd turns keep the viewer's own language as the expected one.
    if (turn % 2) return code;
    const own = home.entries.filter(({ owners }) => owners.includes(title.numbers[0]!));
    const others = [...new Set(own.map(({ language }) => language))].filter((one) => one !== code);
    // The turn is even here, so half of it counts 0, 1, 2 and goes round the other languages: with
    // three of them, turns 0, 2, 4 and 6 take places 0, 1, 2 and 0. The title must be there in at
    // least one other language.
    const spoken = others[(turn / 2) % others.length]!;
    const version = own.filter(({ language }) => language === spoken).map(({ number }) => number);
    await press('chosen by hand', title, spoken, (question) => viewer.play(question, { version }));
    return spoken;
  };

  try {
    for (const [turn, one] of home.evening.entries()) {
      const { title, namesake } = one;
      const isPatient = turn % 3 === 0;
      await open('a title', title, isPatient);
      if (namesake) {
        // The namesake comes first and the title again after it, which tests both directions and
        // leaves the title as the last one played for the steps below.
        await open('right after another one of its name', namesake, false);
        await open('right after another one of its name', title, isPatient);
      }
      const spoken = await choose(one, turn);
      const resume = (episode?: number) =>
        press('Resume', title, spoken, ({ title: listed }) => viewer.resume(listed), episode);
      if (title.kind === 'film') {
        await viewer.watch('some');
        await resume();
        continue;
      }
      const next = (episode: number) =>
        press('the next episode', title, spoken, () => viewer.playNext(), episode);
      await viewer.watch('end');
      await next(2);
      await viewer.watch('some');
      await resume(2);
      // Episode 2 was resumed and is now seen to its end, so the next day must go on with 3.
      await viewer.watch('end');
      await viewer.sleep();
      await press('on another day', title, spoken, (question) => viewer.play(question), 3);
    }
    for (const [turn, title] of home.incomplete.entries()) {
      await open('a title', title, true);
      await viewer.watch('end');
      // In whatever version it is there.
      await viewer.playNext();
      await viewer.watch('end');
      // Odd turns pass the gap on the same evening, even ones not before the next day. The odd
      // ones watch just some of the episode behind it, so the same one is expected again after the
      // night.
      if (turn % 2) {
        const next = () => viewer.playNext();
        await press('next after a missing episode', title, code, next, AFTER_IT);
        await viewer.watch('some');
      }
      await viewer.sleep();
      const play = (question: Question) => viewer.play(question, { isPatient: true });
      await press('the day after a missing episode', title, code, play, AFTER_IT);
    }
    for (const title of home.spare) {
      await open('a title', title, true);
      // The entry whose stream died is kept for both presses below; the caller counts a press as
      // wrong if that entry starts again.
      const { plays: failed } = await viewer.loseStream();
      await viewer.watch('some');
      const again = async (what: string, start: (question: Question) => Promise<Started>) => {
        const question = { title: title.for(code) };
        presses.push({ ...question, what, spoken: code, failed, started: await start(question) });
      };
      await again('Resume after a dead stream', ({ title: listed }) => viewer.resume(listed));
      await viewer.watch('some');
      await viewer.sleep();
      await again('the day after a dead stream', (question) => viewer.play(question));
    }
    return presses;
  } finally {
    await viewer.end();
  }
}
