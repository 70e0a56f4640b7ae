import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { ChannelList } from './channel_list.tsx';

const { host, render } = testRoot();

const session = {
  order: { wishes: { interfaceLanguage: 'en' }, words: {} },
} as unknown as TvSession;
const harbour = { id: 'harbour', name: 'Harbour News', isCurrent: false, isFavorite: false };

function GroupOf900({ channels }: { channels: readonly ListedChannel[] }) {
  const nothing = () => undefined;
  return (
    <ChannelList {...{ session, channels }} layers={useRouter()} total={900} close={nothing} />
  );
}

test('a list that is cut says where the other channels are, but not one that nothing came for', async () => {
  const lists = [[harbour], []].map((channels, index) => (
    <GroupOf900 key={index} channels={channels} />
  ));
  render(onPage(lists, { surface: 'tv' }));
  // Fails where two of them say so.
  await expect.element(page.getByText('Find the others with Search.')).toBeVisible();
});

test('a long list begins at the channel that plays, and the rest follows', async () => {
  const channels = Array.from({ length: 300 }, (_, index) => ({
    ...harbour,
    id: `${index}`,
    nowTitle: 'The evening news',
    isCurrent: index === 200,
  }));
  render(
    onPage(
      <div style={{ display: 'flex', height: 400 }}>{<GroupOf900 channels={channels} />}</div>,
      {
        surface: 'tv',
      },
    ),
  );
  const focused = () => document.activeElement as HTMLElement;
  await expect.poll(() => focused().dataset['focusId']).toBe('channels:200');
  await expect.poll(() => host.querySelectorAll('[data-focus-id]').length).toBe(300);
  await expect.poll(() => focused().getBoundingClientRect().top).toBeGreaterThan(0);
  expect(focused().getBoundingClientRect().bottom).toBeLessThan(400);
});
