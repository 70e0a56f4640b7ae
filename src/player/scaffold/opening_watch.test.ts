/*
 * A paused film outlasts the 45 s limit on never playing several times over, and only after it
 * resumes without a picture does a second opening follow.
 */
import { expect, test } from 'vitest';
import { PlayerStage, requestFor } from '../testing/player_stage.ts';

test('a film that is paused while it loads is not late, however long that takes', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.tell({ duration: 600, pause: true, seeking: true });
  await stage.time.pass(200_000);
  await stage.tell({ pause: false });
  expect(stage.openings).toHaveLength(1);
  expect(stage.player.view.failure).toBeUndefined();
  await stage.time.pass(45_000);
  expect(stage.openings).toHaveLength(2);
});
