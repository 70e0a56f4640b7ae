/*
 * Checks how a source's record is stored, copied, sent and received, when it needs indexing, what
 * a run leaves in it, and how its address is shown. Two shared records feed the cases, which
 * spread their own fields over them: one with everything set but changedFields and sent, and one
 * just fresh enough to need no indexing. The clock is fixed, so the age checks give the same
 * answer on any day.
 */
import { expect, test } from 'vitest';
import { sourceOf } from '../testing/source_of.ts';
import { readRemoteSource } from './read_remote_source.ts';
import { sourceEndpointLabel } from './source_endpoint_label.ts';
import { sourceIdOf } from './source_id.ts';
import { type IndexQuestion, SourceRecord } from './source_record.ts';
import { sourcePut } from './source_sync_change.ts';

const now = new Date('2026-12-24T20:00:00Z');
/**
 * Exactly the greatest age that is allowed. The check asks for more than twelve hours, so this
 * still counts as fresh, and one minute more doesn't.
 */
const twelveHoursAgo = '2026-12-24T08:00:00Z';

const full: SourceRecord = {
  id: 's1',
  name: 'Home',
  type: 'xtream',
  health: 'healthy',
  isActive: true,
  configValues: { baseUrl: 'http://h.test', username: 'u', password: 'p' },
  epgUrl: 'http://h.test/guide.xml',
  lastValidatedAt: twelveHoursAgo,
  channelCount: 12,
  hasVod: false,
  lastLatencyMs: 80,
  lastErrorCode: 'TIMEOUT',
  indexState: 'stale',
  lastIndexedAt: twelveHoursAgo,
  indexVersion: 16,
  outdatedLists: ['series'],
  lastIndexError: 'SERVER_ERROR',
  lastIndexMovieCount: 3,
  lastIndexSeriesCount: 4,
  episodeIndexState: 'error',
  lastEpisodeIndexedAt: twelveHoursAgo,
  lastEpisodeIndexError: 'HTTP_418',
  enforceSingleDevicePlayback: true,
  sortOrder: 2,
  updatedAt: '2026-12-01T00:00:00.123456Z',
  syncState: 'pendingDelete',
  lastPushedAt: twelveHoursAgo,
};

test('a stored record comes back whole, and always has all its members', () => {
  // The way through real JSON text matters: stringify drops undefined members but keeps null,
  // which toJson writes for what is absent.
  const stored = JSON.parse(JSON.stringify(SourceRecord.toJson(full))) as object;
  // changedFields and sent come back as undefined, which toEqual takes for missing.
  expect(SourceRecord.fromJson({ ...stored })).toEqual(full);
  const bare = SourceRecord.toJson(SourceRecord.fromJson({}));
  // Compares the order of the names as well, so both records must be written by the same fixed
  // list of members.
  expect(Object.keys(bare)).toEqual(Object.keys(stored));
  expect(bare).toMatchObject({ type: 'm3u', health: 'unknown', epgUrl: null, hasVod: null });
});

// States that aren't known fall back to a default, and case counts: "READY" becomes idle. Type and
// health are plain texts and stay as they are. Numbers lose their fraction toward zero, and in the
// configuration 8080 becomes "8080" and null an empty text.
test.each<[Record<string, unknown>, Partial<SourceRecord>]>([
  [
    { indexState: 'READY', syncState: 'odd' },
    { indexState: 'idle', syncState: 'synced' },
  ],
  [
    { channelCount: 12.9, sortOrder: -1.5 },
    { channelCount: 12, sortOrder: -1 },
  ],
  [{ configValues: { port: 8080, user: null } }, { configValues: { port: '8080', user: '' } }],
  [
    { type: 'newer kind', health: 'odd' },
    { type: 'newer kind', health: 'odd' },
  ],
])('a stored record with %o is read leniently', (json, fields) => {
  expect(SourceRecord.fromJson(json)).toMatchObject(fields);
});

// Unlike a missing member, one of the wrong kind has no default here and throws.
test.each([{ name: 7 }, { isActive: 'true' }, { channelCount: '12' }, { configValues: [] }])(
  'a stored record with %o is refused',
  (json) => {
    expect(() => SourceRecord.fromJson(json)).toThrow(TypeError);
  },
);

test('a copy keeps what is not given and clears what is named', () => {
  const copy = SourceRecord.copyWith(
    full,
    { name: 'New', lastErrorCode: undefined, lastIndexError: 'X' },
    ['lastIndexError'],
  );
  // lastErrorCode is still TIMEOUT, since undefined means "not given". lastIndexError was both
  // given and named, and clearing wins because it is spread last.
  expect(copy).toEqual({ ...full, name: 'New', lastIndexError: undefined });
});

/**
 * Its episodes are unfinished, which counts only when the question includes them.
 */
const fresh = sourceOf('s1', {
  indexVersion: 16,
  indexState: 'ready',
  lastIndexedAt: twelveHoursAgo,
  episodeIndexState: 'syncing',
});

// Force is asked before skip, and skip before the version: so "forced" is true with both set, and
// "skipped" is false even for version 5. The time in 2040 is too old as well, because the distance
// from now counts in either direction.
test.each<[string, boolean, Partial<SourceRecord>, Partial<IndexQuestion>]>([
  ['fresh', false, {}, {}],
  ['a minute too old', true, {}, { now: new Date(now.getTime() + 60_000) }],
  ['read by a clock that was ahead', true, { lastIndexedAt: '2040-01-01T00:00:00Z' }, {}],
  ['of another version', true, { indexVersion: 15 }, {}],
  ['without a readable time', true, { lastIndexedAt: 'yesterday' }, {}],
  ['stale', true, { indexState: 'stale' }, {}],
  ['known to be empty', false, { indexState: 'empty' }, {}],
  ['without its episodes', true, {}, { includeEpisodes: true }],
  ['complete', false, { episodeIndexState: 'ready' }, { includeEpisodes: true }],
  ['skipped', false, { indexVersion: 5 }, { skip: true }],
  ['forced', true, {}, { force: true, skip: true }],
])('a source that is %s is indexed: %s', (_, needed, fields, question) => {
  expect(SourceRecord.needsIndexing({ ...fresh, ...fields }, { now, ...question })).toBe(needed);
});

// A partial error decides before emptiness does: with one the index is stale, whatever was found.
test.each([
  [true, undefined, 'empty'],
  [false, undefined, 'ready'],
  [false, 'TIMEOUT', 'stale'],
])('empty: %s, and the error %s leave the index %s', (isEmpty, partialError, indexState) => {
  // Zero is a count that was read, unlike a missing one. So it replaces the 3 films and 4 series
  // of the full record and takes "series" off its outdated lists, while the 12 channels stay, as
  // they were known already.
  const found = { liveCount: 0, movieCount: 0, seriesCount: 0 };
  const outcome = { time: 'T', isEmpty, ...found, partialError };
  expect(SourceRecord.afterIndexSuccess(full, outcome)).toEqual({
    ...full,
    indexState,
    lastIndexedAt: 'T',
    outdatedLists: undefined,
    lastIndexError: partialError,
    lastIndexMovieCount: 0,
    lastIndexSeriesCount: 0,
    episodeIndexState: 'ready',
    lastEpisodeIndexedAt: 'T',
    lastEpisodeIndexError: undefined,
  });
});

test('a source that was never checked here has the channels that were read', () => {
  const outcome = { time: 'T', isEmpty: false, liveCount: 7, movieCount: 0, seriesCount: 0 };
  // Only without a known channelCount does the run's count of 7 step in.
  const read = SourceRecord.afterIndexSuccess({ ...full, channelCount: undefined }, outcome);
  expect(read.channelCount).toBe(7);
});

test('the backend gets how a source is reached and nothing that was found out', () => {
  const { identity, data } = sourcePut(full)!;
  expect(identity.values).toEqual({ source_id: 's1' });
  // toEqual fails on any further member with a value, so a runtime fact that slipped into the data
  // would show up here.
  expect(data).toEqual({
    name: 'Home',
    source_type: 'xtream',
    config_values: full.configValues,
    epg_url: 'http://h.test/guide.xml',
    is_active: true,
    enforce_single_device_playback: true,
    sort_order: 2,
  });
  // The id travels apart from the data and is put back for reading. The text "true" is there on
  // purpose: it must arrive as an inactive source.
  const received = readRemoteSource({ ...data, source_id: 's1', is_active: 'true' });
  expect(received).toEqual({
    ...sourceOf('s1', { name: 'Home', isActive: false, configValues: full.configValues }),
    epgUrl: full.epgUrl,
    enforceSingleDevicePlayback: true,
    sortOrder: 2,
  });
});

test('an id is trimmed and never empty', () => {
  expect(sourceIdOf(' s1 ')).toBe('s1');
  expect(() => sourceIdOf(' ')).toThrow('source id is empty');
});

/**
 * 64 characters, of which trimming leaves 63: too long for the 48 that a label may have.
 */
const longText = 'not an address: '.repeat(4);

// The last two columns are the label with the user name and the one with it hidden. They differ
// only where an Xtream source has both a user name and an address.
test.each<[string, Record<string, string>, string | undefined, string | undefined]>([
  [
    'xtream',
    { baseUrl: 'http://H.test:8080/x', username: ' u ' },
    'u · h.test:8080',
    'h.test:8080',
  ],
  ['xtream', { baseUrl: ' ', username: 'u' }, 'u', 'u'],
  ['xtream', { baseUrl: longText }, `${longText.slice(0, 47)}…`, `${longText.slice(0, 47)}…`],
  ['m3u', { m3uUrl: 'https://h.test/get.php?password=p' }, 'h.test', 'h.test'],
  ['stremio', { baseUrl: 'https://a.test/k' }, 'a.test', 'a.test'],
  ['m3u', {}, undefined, undefined],
])('a source of kind %s with %o is shown by %s', (type, configValues, label, hidden) => {
  expect(sourceEndpointLabel({ type, configValues })).toBe(label);
  expect(sourceEndpointLabel({ type, configValues }, { hideUsername: true })).toBe(hidden);
});
