/*
 * Drives changes of channel in a player whose app answers when the test lets it. One part picks
 * from a list that never closes, where each pick has a promise that tells how its channel fared.
 * The other presses retry and channel up before either is answered, and compares what plays with
 * what the app believes.
 */
import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { withResolvers } from '../../../platform/providers/with_resolvers.ts';
import { channelFor, PlayerStage } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

type OnPick = Parameters<NonNullable<PlayerInputs['livePicker']>>[1];

test('a list that stays open hears which of its channels fails, and of none that gave way to another', async () => {
  let pick: OnPick | undefined;
  const stage = new PlayerStage(channelFor('a.ts'), {
    livePicker: (_request, onPick) => {
      pick = onPick;
      // Never settles, so the list stays open and can pick more than once.
      return new Promise(() => {});
    },
  });
  await stage.play();
  void stage.player.channels.openLivePicker();
  const first = pick!(channelFor('b.ts'));
  const second = pick!(channelFor('c.ts'));
  // The first pick gave way to the second without a failure, and that counts as yes.
  expect(await first).toBe(true);
  await stage.play();
  await stage.fail('OPEN_FAILED', 'http: HTTP error 404 Not Found');
  await stage.time.pass(4000);
  expect(await second).toBe(false);
  // An address that can't be played fails before anything is opened.
  expect(await pick!(channelFor('d', { url: Address.parse('gopher://partner.test/d')! }))).toBe(
    false,
  );
});

test.each([
  ['and then channel up', ['retry', 'zap'], 'a.ts'],
  ['after channel up', ['zap', 'retry'], 'b.ts'],
] as const)(
  'a retry %s leaves nobody with another channel than the app names',
  async (...[, steps, plays]) => {
    let present = 'a.ts';
    const answers = steps.map(() => withResolvers<void>());
    let asked = 0;
    const change = async (name: string) => {
      // The app's channel changes only with its answer, so a second question let through would
      // move it away from what plays.
      await answers[asked++]!.promise;
      present = name;
      return channelFor(name);
    };
    const stage = new PlayerStage(channelFor('a.ts'), {
      presentLiveChannel: () => change('a.ts'),
      adjacentLiveChannel: () => change('b.ts'),
    });
    await stage.fail('OPEN_FAILED', 'HTTP error 404');
    await stage.time.pass(4000);
    const { channels, failures } = stage.player;
    const press = {
      retry: () => failures.retryAfterFailure(),
      zap: () => channels.zapAdjacentChannel(1),
    };
    for (const step of steps) void press[step]();
    for (const { resolve } of answers) {
      resolve();
      await stage.settle();
    }
    // After the first opening there is just one more: what was pressed first wins.
    expect(stage.opened).toEqual(['a.ts', plays]);
    expect(present).toBe(plays);
  },
);
