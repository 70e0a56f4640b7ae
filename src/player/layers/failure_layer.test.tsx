/*
 * Exercises the failure panel inside the whole player layout, with a staged player. The first test
 * starts a channel in the held state on TV and presses channel keys, Enter and digits. The second
 * lets an episode fail on two surfaces, compares the buttons on offer and, on TV, moves on to the
 * next episode by keyboard.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { PlayerLayout } from '../layout/player_layout.tsx';
import type { PlayerInputs } from '../scaffold/player_inputs.ts';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';

const { render } = testRoot();
/**
 * Each test has to assign this, since the hook below disposes of whatever player it finds here.
 */
let stage: PlayerStage;

afterEach(() => stage.player.dispose());

test('a channel that failed last time gives way to one other at a time, also by its number, however often keys are pressed', async () => {
  // Resolved by hand further down, so the search for a neighbouring channel stays pending while
  // more keys arrive.
  const noOther = withResolvers<undefined>();
  const ask = vi.fn<NonNullable<PlayerInputs['adjacentLiveChannel']>>(() => noOther.promise);
  // A held start shows the panel at once without opening the stream, which is why the list of
  // opened streams is still empty later on.
  stage = new PlayerStage(channelFor('a.ts', { startHeld: true }), {
    surface: 'tv',
    adjacentLiveChannel: ask,
    liveChannelByNumber: async (_request, number) => channelFor(`${number}.ts`),
  });
  const { player } = stage;
  render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface: 'tv' }));
  await expect.element(page.getByRole('button', { name: 'Retry' })).toHaveFocus();
  await expect.element(page.getByRole('alert')).toHaveTextContent("didn't play last time");
  const press = (key: string) =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  press('ChannelUp');
  press('ChannelUp');
  await userEvent.keyboard('{Enter}');
  // The second ChannelUp and the Enter on the focused Retry button both fall into the pending
  // search and must not start anything.
  expect(ask).toHaveBeenCalledOnce();
  noOther.resolve(undefined);
  await stage.settle();
  press('ChannelDown');
  // Up asks with 1 and down with -1. Just two entries also show that the swallowed press wasn't
  // kept for later.
  expect(ask.mock.calls.map(([, direction]) => direction)).toEqual([1, -1]);
  await stage.settle();
  expect(stage.opened).toEqual([]);
  // The four digits count as one number, so a single channel, 1104.ts, is opened.
  await userEvent.keyboard('1104');
  await stage.settle();
  expect(stage.opened).toEqual(['1104.ts']);
});

const second = { id: '2', sourceName: '', sourceId: 'source' };
/** Of a guest, too: only the source tells what it is. */
const episode = requestFor('1.mkv', {
  episodes: [{ ...requestFor('2.mkv'), ...second, url: undefined, mediaKind: 'episode' }],
});

// The 5 is the countdown in seconds, which is part of the label. Next episode and Close are
// offered on TV only.
test.each([
  ['tv', ['Retry', 'Change source (5)', 'Next episode', 'Close']],
  ['mobile', ['Retry', 'Change source (5)']],
] as const)(
  'of an episode that fails on "%s", what can be done is offered',
  async (surface, offered) => {
    const onNextEpisode = vi.fn<NonNullable<PlayerInputs['onNextEpisode']>>(async () =>
      requestFor('2.mkv'),
    );
    const onTryAnotherSource = async () => undefined;
    const inputs = { surface, findsEpisodesLate: true, onNextEpisode, onTryAnotherSource };
    stage = new PlayerStage(episode, inputs);
    const { player } = stage;
    render(onPage(<PlayerLayout player={player} inputs={player.inputs} />, { surface }));
    await stage.fail('OPEN_FAILED', 'HTTP error 404');
    await expect.element(page.getByRole('alert')).toBeVisible();
    const buttons = page.getByRole('alert').getByRole('button');
    expect(buttons.elements().map(({ textContent }) => textContent)).toEqual(offered);
    if (surface !== 'tv') return;
    await expect.element(buttons.first()).toHaveFocus();
    // Two steps down from Retry lead to Next episode. The second Enter comes while the first is
    // still being handled and must not ask for the episode twice.
    await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}{Enter}');
    await stage.settle();
    expect(onNextEpisode).toHaveBeenCalledOnce();
    expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
  },
);
