/*
 * Checks which of two records of the same title wins and what the result takes from either side.
 * Both start from the same defaults of progressOf, with generation 0 and already synced, so a case
 * names only its differences. The remoteId serves as a marker that shows whose record came back.
 */
import { expect, test } from 'vitest';
import type { PlaybackProgressRecord } from './playback_progress_record.ts';
import { resolveProgressConflict } from './resolve_progress_conflict.ts';
import { progressOf } from './testing/records.ts';

type Changes = Partial<PlaybackProgressRecord>;

const minutes = (count: number): Changes => ({ positionMs: count * 60_000 });
const pending: Changes = { syncState: 'pendingUpsert' };

/**
 * Each row gives the name, the local and remote changes, the winner and its sync state. Generation
 * outranks everything: in the second row 50 unsent minutes lose to position 0, because generation
 * 1 is above 0. With equal generations, a title finished only here wins even at position 0 against
 * 45 minutes; otherwise the position decides, and a tie goes to the backend.
 */
const cases: [string, Changes, Changes, 'local' | 'remote', string][] = [
  ['a later generation here', { generation: 3 }, { generation: 2 }, 'local', 'pendingUpsert'],
  ['a later one there', { ...minutes(50), ...pending }, { generation: 1 }, 'remote', 'synced'],
  ['further here, not sent', { ...minutes(40), ...pending }, minutes(35), 'local', 'pendingUpsert'],
  ['further here, sent', minutes(40), minutes(35), 'local', 'pendingUpsert'],
  ['further there', { ...minutes(40), ...pending }, minutes(45), 'remote', 'synced'],
  ['as far', minutes(40), minutes(40), 'remote', 'synced'],
  ['finished here', { completed: true }, minutes(45), 'local', 'pendingUpsert'],
  ['finished there', minutes(5), { ...minutes(45), completed: true }, 'remote', 'synced'],
];

test.each(cases)('%s', (_, localChanges, remoteChanges, winner, syncState) => {
  const local = progressOf('603', { ...localChanges, remoteId: 'local' });
  const remote = progressOf('603', { ...remoteChanges, remoteId: 'remote' });
  expect(resolveProgressConflict(local, remote)).toMatchObject({ remoteId: winner, syncState });
});

test('a record taken over keeps the source of this device and the better picture', () => {
  const local = progressOf('603', {
    lastSourceId: 'mine',
    snapshot: { title: 'Film', provider: 'tmdb', mediaType: 'movie', poster: 'p', overview: 'o' },
  });
  const remote = progressOf('603', {
    lastSourceId: 'theirs',
    lastSourceName: 'Theirs',
    snapshot: { title: '603', provider: 'tmdb', mediaType: 'movie' },
  });
  // The source is merged field by field, so the local id can stand beside the remote name when
  // this device has no name of its own.
  expect(resolveProgressConflict(local, remote)).toMatchObject({
    lastSourceId: 'mine',
    lastSourceName: 'Theirs',
    snapshot: local.snapshot,
  });
  // With the sides swapped, the better snapshot is the incoming one and is taken over, so quality
  // decides and not the side.
  expect(resolveProgressConflict(remote, local).snapshot).toEqual(local.snapshot);
});
