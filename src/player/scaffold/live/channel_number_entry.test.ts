/*
 * Types digits 1.5 s apart, less than the 1.6 s that the entry waits for another, and looks at
 * which numbers the app is asked for, at once and after that wait has run out.
 */
import { expect, test, vi } from 'vitest';
import { channelFor, PlayerStage, requestFor } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

test.each([
  { digits: [1, 0, 5], atOnce: [], later: [105] },
  { digits: [1, 0, 5, 3], atOnce: [1053], later: [1053] },
  { digits: [0], atOnce: [], later: [] },
  { digits: [7], request: requestFor('a.mkv'), atOnce: [], later: [] },
])('the digits $digits lead to $later', async ({ digits, request, atOnce, later }) => {
  const tune = vi.fn<NonNullable<PlayerInputs['liveChannelByNumber']>>(async () => undefined);
  const stage = new PlayerStage(request ?? channelFor('a.ts'), { liveChannelByNumber: tune });
  await stage.play();
  for (const digit of digits) {
    await stage.time.pass(1500);
    stage.player.channelNumber.enterChannelDigit(digit);
  }
  const tuned = () => tune.mock.calls.map(([, number]) => number);
  expect(tuned()).toEqual(atOnce);
  // Four digits have tuned already, and the unchanged list shows that no timer tunes a second
  // time.
  await stage.time.pass(1600);
  expect(tuned()).toEqual(later);
  expect(stage.player.view.channelDigits).toBe('');
});
