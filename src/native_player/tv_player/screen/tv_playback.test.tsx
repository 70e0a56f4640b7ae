/*
 * Checks that a held channel asks one question at a time, whether it comes from the channel keys,
 * the retry button or typed digits. The questions stay open until the test answers them, so
 * presses can be made while one is pending.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import type { TvSession } from '../session/tv_session.ts';
import { TvPlayback } from './tv_playback.tsx';

const { render } = testRoot();

test('a channel that is held gives way to one other at a time, also by its number, however often keys are pressed', async () => {
  // Collects one resolver for each question asked, in the order of asking.
  const answers: (() => void)[] = [];
  const ask = vi.fn(
    () => new Promise<undefined>((resolve) => answers.push(() => resolve(undefined))),
  );
  // One mock stands behind all three ways of asking, so their calls are counted together.
  const session = {
    order: { request: { startHeld: true, isLive: true }, words: { retry: 'Retry' } },
    questions: { adjacentChannel: ask, channelByNumber: ask },
    presentChannel: ask,
    answerBackKey: () => undefined,
  } as unknown as TvSession;
  render(onPage(<TvPlayback session={session} />, { surface: 'tv' }));
  await expect.element(page.getByRole('button', { name: 'Retry' })).toHaveFocus();
  const press = (key: string) =>
    document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));
  // Neither the second press nor the Enter on Retry may ask again while the first question is
  // open.
  press('ChannelUp');
  press('ChannelUp');
  await userEvent.keyboard('{Enter}');
  expect(ask).toHaveBeenCalledOnce();
  // There was no other channel.
  answers[0]?.();
  // The lock opens some promise turns after the answer, so the press is repeated until it is
  // taken. Presses after that add no call, as the new question is open by then.
  await vi.waitFor(() => {
    press('ChannelDown');
    expect(ask.mock.calls).toEqual([[1], [-1]]);
  });
  answers[1]?.();
  await vi.waitFor(() => {
    // Four separate digits have to arrive as the one number 1104.
    for (const digit of '1104') press(digit);
    expect(ask).toHaveBeenLastCalledWith(1104);
  });
});
