import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { showGuide } from './guide_panel.tsx';

const { render } = testRoot();

const MINUTE_MS = 60_000;

test('an open guide goes with the time', async () => {
  const time = new FakeTime();
  const inMinutes = (minutes: number) => new Date(time.now.getTime() + minutes * MINUTE_MS);
  const programmes = [
    { title: 'News', start: inMinutes(-10), end: inMinutes(2) },
    { title: 'Film', start: inMinutes(2), end: inMinutes(90) },
  ];
  const session = {
    order: { wishes: { interfaceLanguage: 'en' }, words: { liveLabel: 'LIVE' } },
    questions: { guide: async () => ({ catchupDays: 0, programmes }) },
    selectChannel: ({ name }: ListedChannel) => ({ request: name }),
  } as unknown as TvSession;
  const channel = { id: 'one', name: 'Harbour', isCurrent: false, isFavorite: false };
  let chosen: unknown;
  const Opener = () => {
    const layers = useRouter();
    const open = async () => {
      chosen = await showGuide(layers, session, channel);
    };
    return <button onClick={() => void open()}>Open</button>;
  };
  render(onPage(<Opener />, { surface: 'tv', overrides: time.overrides }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
  const live = () => page.getByRole('button').filter({ hasText: 'LIVE' });
  await expect.element(live()).toHaveTextContent('News');
  await expect.element(live()).toHaveFocus();

  await userEvent.keyboard('{ArrowDown}{Enter}');
  await time.pass(2 * MINUTE_MS);
  await expect.element(live()).toHaveTextContent('Film');
  expect(chosen).toBeUndefined();
  await userEvent.keyboard('{Enter}');
  await expect.poll(() => chosen).toEqual({ request: 'Harbour' });
});
