/*
 * Checks how long TmdbPatience lets a wait last, on a clock that moves when the test says so. The
 * tests read the delay of the timer just started instead of waiting for it, and the state built up
 * by earlier steps carries over to later ones.
 */
import { expect, test } from 'vitest';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { TmdbPatience } from './tmdb_patience.ts';

test('waits count from when the film database fell silent, until it answers or may well be back', async () => {
  const time = new FakeTime();
  const patience = new TmdbPatience(() => time.now, time.startTimer);
  const waits = () =>
    [patience.timerFor('title'), patience.timerFor('search')].map((startTimer) => {
      // Cancelled once its delay is read: a timer that ran out would itself count as a wait in
      // vain and change the next result.
      const cancel = startTimer(15_000, () => undefined);
      const [delayMs] = time.delaysMs;
      cancel();
      return delayMs;
    });

  // This wait begins at 0 and ends in vain at 3 seconds, so a search of 15 seconds has 12 left;
  // titles are not affected.
  patience.timerFor('search')(3_000, () => undefined);
  await time.pass(3_000);
  expect(waits()).toEqual([15_000, 12_000]);
  patience.hearAnswer('tv/1');
  expect(waits()).toEqual([15_000, 12_000]);
  patience.noteSilence('title');
  expect(waits()).toEqual([12_000, 12_000]);
  await time.pass(60_000);
  expect(waits()).toEqual([500, 500]);
  patience.hearAnswer('tv/1');
  expect(waits()).toEqual([15_000, 15_000]);

  patience.noteSilence('title');
  // The silence began three seconds before it was noted, so it is 9:03 old here and still
  // believed; a minute later it is past ten minutes and forgotten.
  await time.pass(9 * 60_000);
  expect(waits()).toEqual([500, 500]);
  await time.pass(60_000);
  expect(waits()).toEqual([15_000, 15_000]);
});

test('each title gives a silent film database half a second in all, since it may be back', async () => {
  const time = new FakeTime();
  const patience = new TmdbPatience(() => time.now, time.startTimer);
  patience.noteSilence('title');
  await time.pass(60_000);
  // The first wait runs out after 500 ms. The next two begin within two seconds of a wait given
  // up, so they get nothing.
  for (const waitMs of [500, 0, 0]) {
    patience.timerFor('title')(3_000, () => undefined);
    expect(time.delaysMs).toEqual([waitMs]);
    await time.pass(1_000);
  }
  await time.pass(5_000);
  // After a pause the least wait is due again, but it is never longer than the delay asked for.
  patience.timerFor('title')(200, () => undefined);
  expect(time.delaysMs).toEqual([200]);
});
