/*
 * Opens the guide of one channel under a fake clock and follows what its rows say and what OK does
 * on them as time passes. Programmes are given in minutes from the opening, so negative ones lie
 * in the past. One list collects both outcomes: the title of a replayed programme, and the value
 * with which the guide closes.
 */
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { GuideProgramme, ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { showGuide } from './guide_panel.tsx';

const { render } = testRoot();

const MINUTE_MS = 60_000;

const DAY_MINUTES = 24 * 60;

/**
 * A locator looks anew at each use, so it finds whichever row says "LIVE" at that moment.
 */
const live = () => page.getByRole('button').filter({ hasText: 'LIVE' });

/** The guide of a channel with these programmes, from minute to minute; what was chosen in it so far. */
async function openGuide(
  catchupDays: number,
  times: Readonly<Record<string, readonly [from: number, to: number]>>,
) {
  const time = new FakeTime();
  const inMinutes = (minutes: number) => new Date(time.now.getTime() + minutes * MINUTE_MS);
  const programmes = Object.entries(times).map(([title, [from, to]]) => ({
    title,
    start: inMinutes(from),
    end: inMinutes(to),
  }));
  const chosen: unknown[] = [];
  const session = {
    order: {
      wishes: { interfaceLanguage: 'en' },
      words: { liveLabel: 'LIVE', liveGuideCatchup: 'Catch-up' },
    },
    questions: {
      // The same programmes come for any range, so the rows alone have to tell what is still kept.
      guide: async () => ({ catchupDays, programmes }),
      playCatchup: async (_id: string, { title }: GuideProgramme) => void chosen.push(title),
    },
    selectChannel: ({ name }: ListedChannel) => ({ request: name }),
  } as unknown as TvSession;
  const channel = { id: 'one', name: 'Harbour', isCurrent: false, isFavorite: false };
  const Opener = () => {
    const layers = useRouter();
    const open = async () => void chosen.push(await showGuide(layers, session, channel));
    return <button onClick={() => void open()}>Open</button>;
  };
  render(onPage(<Opener />, { surface: 'tv', overrides: time.overrides }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
  // The keys of the tests count from this row. The given times therefore need a programme that
  // runs at minute 0.
  await expect.element(live()).toHaveFocus();
  return { time, chosen };
}

test('an open guide goes with the time', async () => {
  const { time, chosen } = await openGuide(0, { News: [-10, 2], Film: [2, 90] });
  await expect.element(live()).toHaveTextContent('News');

  // The film begins only at minute 2, so this OK does nothing. The focus stays on its row, which
  // is why the later OK, once it runs, plays the channel.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await time.pass(2 * MINUTE_MS);
  await expect.element(live()).toHaveTextContent('Film');
  await expect.element(page.getByText('Catch-up')).not.toBeInTheDocument();
  expect(chosen).toEqual([]);
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => chosen).toEqual([{ request: 'Harbour' }]);
});

test('only what the channel still has is marked and replayed', async () => {
  // One day back is minute -1440. Older began at -1450 and is lost, although it ended after that
  // limit; Kept began at -1420 and can be replayed.
  const { chosen } = await openGuide(1, {
    Older: [-DAY_MINUTES - 10, 20 - DAY_MINUTES],
    Kept: [20 - DAY_MINUTES, -10],
    News: [-10, 30],
  });
  const marked = page.getByRole('button').filter({ hasText: 'Catch-up' });
  await expect.element(marked).toHaveTextContent('Kept');
  // The first OK replays Kept. The second, on Older, adds nothing to the list.
  await userEvent.keyboard('{ArrowUp}{Enter}{ArrowUp}{Enter}');
  expect(chosen).toEqual(['Kept']);
});

test('a channel without an archive plays where its row still says "LIVE"', async () => {
  const { time, chosen } = await openGuide(0, { News: [-10, 0.5], Film: [0.5, 90] });
  // The news ended at 0.5 minutes and 0.6 have passed, but the rows go by whole minutes and still
  // show it as running.
  await time.pass(0.6 * MINUTE_MS);
  await expect.element(live()).toHaveTextContent('News');
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => chosen).toEqual([{ request: 'Harbour' }]);
});
