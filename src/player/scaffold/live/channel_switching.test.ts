import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { channelFor, PlayerStage } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

type OnPick = Parameters<NonNullable<PlayerInputs['livePicker']>>[1];

test('a list that stays open hears which of its channels fails, and of none that gave way to another', async () => {
  let pick: OnPick | undefined;
  const stage = new PlayerStage(channelFor('a.ts'), {
    livePicker: (_request, onPick) => {
      pick = onPick;
      return new Promise(() => {});
    },
  });
  await stage.play();
  void stage.player.channels.openLivePicker();
  const first = pick!(channelFor('b.ts'));
  const second = pick!(channelFor('c.ts'));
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
