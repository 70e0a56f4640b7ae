/*
 * Drives skips through a staged player and reads the resulting seeks back from the commands it
 * recorded. Those are in seconds, while the transport counts in milliseconds.
 */
import { expect, test } from 'vitest';
import { channelFor, PlayerStage, requestFor } from '../../testing/player_stage.ts';

const seeks = ({ commands }: PlayerStage) =>
  commands.flatMap((command) => /^seek (\S+)/.exec(command)?.[1] ?? []).map(Number);

test('skips in a row add up while the engine is still on its way', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 100 });
  // Each pass of 150 ms is shorter than the 1000 ms for which a seek target is kept, so the next
  // skip counts from that target: 100 + 60 = 160, then 220.
  for (let step = 0; step < 6; step++) {
    stage.player.transport.skipBy(60);
    await stage.time.pass(150);
  }
  expect(seeks(stage)).toEqual([160, 220, 280, 340, 400, 460]);
  await stage.tell({ 'time-pos': 461 });
  // This outlasts the kept target, so the position is the engine's 461 again, not the 460 that was
  // sought.
  await stage.time.pass(1000);
  expect(stage.player.transport.position).toBe(461_000);
});

// A duration of 0 sets no upper limit. At 614 the start is first clamped to 600, so ten back gives
// 590, not 604.
test.each([
  { at: 4, by: -10, to: 0 },
  { at: 595, by: 10, to: 600 },
  { at: 595, by: 10, duration: 0, to: 605 },
  { at: 614, by: -10, to: 590 },
])('a skip from $at by $by leads to $to', async ({ at, by, duration, to }) => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at, duration });
  stage.player.transport.skipBy(by);
  await stage.settle();
  expect(seeks(stage)).toEqual([to]);
});

test.each([
  ['a channel', channelFor('a.ts'), true],
  ['a film that is being opened', requestFor('a.mkv', { resumePosition: 90_000 }), false],
])(
  '%s keeps its place when it is to skip, and shows its controls',
  async (_what, request, plays) => {
    const stage = new PlayerStage(request);
    if (plays) await stage.play();
    stage.player.transport.skipBy(10);
    await stage.settle();
    expect(seeks(stage)).toEqual([]);
    expect(stage.player.view.areControlsShown).toBe(true);
  },
);

test('what double taps have skipped is shown together, for a moment', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 100 });
  const shown: number[] = [];
  // The hint's 800 ms start anew with each skip. The last one changes direction, so it shows -10
  // rather than 20.
  for (const seconds of [10, 10, 10, -10]) {
    stage.player.transport.skipWithHint(seconds);
    await stage.time.pass(500);
    shown.push(stage.player.view.seekHintSeconds);
  }
  expect(shown).toEqual([10, 20, 30, -10]);
  await stage.time.pass(300);
  expect(stage.player.view.isSeekHintShown).toBe(false);
});
