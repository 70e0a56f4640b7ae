import { expect, test } from 'vitest';
import { PlayerStage, requestFor } from '../testing/player_stage.ts';

test('a film of parts that waits for its subtitles is opened once more without them', async () => {
  const others = [requestFor('other.mkv')];
  const onNextCandidate = async () => others.shift();
  const stage = new PlayerStage(requestFor('a.m3u8'), { onNextCandidate });
  await stage.time.pass(10_000);
  await stage.time.pass(10_000);
  const readsSubtitles = stage.openings.map(({ options }) =>
    options?.['demuxer-lavf-o']?.includes('strict=experimental'),
  );
  expect(readsSubtitles).toEqual([true, false]);
  await stage.play({ at: 60 });
  await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
  expect(stage.opened).toEqual(['a.m3u8', 'a.m3u8', 'a.m3u8']);
  expect(stage.openings.at(-1)!.options?.['demuxer-lavf-o']).not.toContain('strict');
  while (!stage.player.view.failure) await stage.fail('OPEN_FAILED', 'Connection refused');
  await stage.player.failures.retryAfterFailure();
  expect(stage.opened.slice(3)).toEqual(['other.mkv', 'a.m3u8']);
  expect(stage.openings.at(-1)!.options?.['demuxer-lavf-o']).not.toContain('strict');
});

test('a film of parts that has played leaves its subtitles out when they take too long on a slower line', async () => {
  const stage = new PlayerStage(requestFor('a.m3u8'));
  await stage.play();
  await stage.player.failures.retryAfterFailure();
  await stage.time.pass(10_000);
  expect(stage.opened).toHaveLength(3);
  expect(stage.openings.at(-1)!.options?.['demuxer-lavf-o']).not.toContain('strict');
});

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
