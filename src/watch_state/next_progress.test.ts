/*
 * Checks the rule that turns a stored record and a player's report into the next record, or into
 * nothing when the report is chance or a glance. A table sends pairs of both through one helper
 * with a fixed clock; two more tests cover what a report leaves out and positions below zero.
 */
import { expect, test } from 'vitest';
import { nextProgress, type ProgressReport } from './next_progress.ts';
import type { PlaybackProgressRecord } from './playback_progress_record.ts';
import { progressOf } from './testing/records.ts';

const MINUTE = 60_000;
const LENGTH = 45 * MINUTE;
const now = new Date('2026-12-24T20:00:00Z');

type Stored = Partial<PlaybackProgressRecord> | undefined;
type Told = Partial<ProgressReport> & { readonly positionMs: number };

/** What is stored afterwards; none when nothing is written. */
function after(stored: Stored, told: Told) {
  // A stored record starts at generation 4, so 5 in an expectation means that the report counted
  // as going back.
  const { identity, snapshot } = progressOf('603');
  const record = stored && progressOf('603', { durationMs: LENGTH, generation: 4, ...stored });
  return nextProgress(record, { identity, snapshot, completed: false, ...told }, now);
}

// Going back takes more than 30 seconds: from 20 minutes, a rewind to 10 counts, one of 20 seconds
// doesn't. Of 45 minutes the opening is 270 seconds, so a finished title restarts at 300 seconds,
// but neither at 100 nor at 44 minutes, past its half.
test.each<[string, Stored, Told, object | undefined]>([
  ['begins', undefined, { positionMs: 12_000 }, { positionMs: 12_000, generation: 0 }],
  ['goes on', { positionMs: 5 }, { positionMs: 5 }, { positionMs: 5, generation: 4 }],
  ['stays, told late', { positionMs: 20 * MINUTE }, { positionMs: 19 * MINUTE }, undefined],
  [
    'goes back on purpose',
    { positionMs: 20 * MINUTE },
    { positionMs: 10 * MINUTE, rewound: true },
    { positionMs: 10 * MINUTE, generation: 5 },
  ],
  [
    'stays, after a small step back',
    { positionMs: 20 * MINUTE },
    { positionMs: 20 * MINUTE - 20_000, rewound: true },
    undefined,
  ],
  [
    'ends, wherever',
    { positionMs: 20 * MINUTE },
    { positionMs: MINUTE, completed: true },
    { completed: true, completedAt: now, generation: 4 },
  ],
  ['stays seen, after a glance', { completed: true }, { positionMs: 100_000 }, undefined],
  ['stays seen, in its credits', { completed: true }, { positionMs: 44 * MINUTE }, undefined],
  [
    'begins anew',
    { completed: true, completedAt: new Date(0), positionMs: LENGTH },
    { positionMs: 300_000 },
    { completed: false, completedAt: undefined, positionMs: 300_000, generation: 5 },
  ],
  [
    'wins over what the backend knows of a removed record',
    { syncState: 'pendingDelete', positionMs: 20 * MINUTE, remoteId: 'r1' },
    { positionMs: 12_000 },
    { positionMs: 12_000, generation: 5, syncState: 'pendingUpsert' },
  ],
])('progress %s', (_name, stored, told, expected) => {
  const record = after(stored, told);
  if (expected) expect(record).toMatchObject(expected);
  else expect(record).toBeUndefined();
});

test('what a report leaves out stays', () => {
  const known = {
    remoteId: 'r1',
    lastSourceId: 's1',
    lastCandidateId: 'c1',
    originDevice: 'orvy-2',
    lastPushedAt: new Date(1),
  };
  // A candidate told without a version counts as chosen by hand, so c2 replaces c1. The change is
  // now this device's own, which clears originDevice.
  expect(after(known, { positionMs: 1, lastCandidateId: 'c2' })).toMatchObject({
    ...known,
    durationMs: LENGTH,
    lastCandidateId: 'c2',
    originDevice: undefined,
  });
});

test('no position is negative', () => {
  // With nothing stored the report gets as far as the position check; behind an unfinished record
  // it would be dropped earlier.
  expect(() => after(undefined, { positionMs: -1 })).toThrow('position is negative');
});
