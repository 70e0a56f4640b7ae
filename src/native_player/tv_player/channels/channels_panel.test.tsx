import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import { withResolvers } from '../../../platform/providers/with_resolvers.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { ListedChannel } from '../session/channel_answers.ts';
import type { TvSession } from '../session/tv_session.ts';
import { showChannels } from './channels_panel.tsx';

const { render } = testRoot();

const channelsOf = (group: string): readonly ListedChannel[] =>
  [1, 2].map((number) => ({
    id: `${group} ${number}`,
    name: `${group} ${number}`,
    isCurrent: false,
    isFavorite: false,
  }));

test('Right leads into the channels of the group it is pressed on', async () => {
  const filmsCome = withResolvers<readonly ListedChannel[]>();
  const session = {
    order: { wishes: { interfaceLanguage: 'en' }, words: {} },
    questions: {
      groups: async () => ({
        activeGroupId: 'News',
        groups: ['News', 'Films'].map((id) => ({ id, title: id, channelCount: 2 })),
      }),
      channels: (group: string) => (group === 'Films' ? filmsCome.promise : channelsOf(group)),
    },
  } as unknown as TvSession;
  const Opener = () => {
    const layers = useRouter();
    return <button onClick={() => void showChannels(layers, session)}>Open</button>;
  };
  render(onPage(<Opener />, { surface: 'tv' }));
  await userEvent.click(page.getByRole('button', { name: 'Open' }));
  const focused = () => (document.activeElement as HTMLElement).dataset['focusId'];
  const press = async (keys: string) => {
    await userEvent.keyboard(keys);
    return focused();
  };
  await expect.poll(focused).toBe('channels:News 1');
  expect(await press('{ArrowLeft}')).toBe('groups:News');
  expect(await press('{ArrowDown}')).toBe('groups:Films');

  expect(await press('{ArrowRight}')).toBe('groups:Films');
  await expect.element(page.getByRole('radio', { name: 'Films' })).toBeChecked();
  // Those of the news are still there.
  expect(await press('{ArrowRight}')).toBe('groups:Films');
  filmsCome.resolve(channelsOf('Films'));
  await expect.element(page.getByText('Films 2')).toBeVisible();
  expect(await press('{ArrowRight}')).toBe('channels:Films 1');
});
