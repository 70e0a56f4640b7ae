/*
 * Tests the watch state database on real files. Some tests first write a file in an older or
 * half-migrated shape with `leaveFile`, then open it through the app's own providers and look at
 * the rows and the schema. The others cover the shared handle, recovery from damage and the
 * uniqueness of rows. `leaveFile` has to come before anything that opens the world's database,
 * because the old shape must be there at the first opening.
 */
import { readdir } from 'node:fs/promises';
import { dirname } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { damageRows } from '../core/storage/testing/damage_rows.ts';
import type { SqlSession } from '../platform/database/sql_session.ts';
import { epgBindingRepositoryProvider } from './epg_binding_repository.ts';
import { favoritesRepositoryProvider } from './favorites_repository.ts';
import { playbackProgressRepositoryProvider } from './playback_progress_repository.ts';
import { createWatchStateWorld, type WatchStateWorld } from './testing/watch_state_world.ts';
import { watchStateDatabaseProvider } from './watch_state_database.ts';

let world: WatchStateWorld;
beforeEach(async () => {
  world = await createWatchStateWorld();
});
afterEach(() => world.end());

/**
 * These column lists are spelled out here and not taken from the table definitions, so a column
 * added there leaves the old files as they were.
 */
const SNAPSHOT = `snapshot_title TEXT NOT NULL, snapshot_overview TEXT, snapshot_poster TEXT,
  snapshot_backdrop TEXT, snapshot_rating REAL, snapshot_year TEXT, snapshot_provider TEXT NOT NULL,
  snapshot_media_type TEXT NOT NULL`;
const TITLE = 'provider TEXT NOT NULL, media_type TEXT NOT NULL, content_id TEXT NOT NULL';
const EPISODE = `${TITLE}, season_number INTEGER, episode_number INTEGER`;
const SYNC = 'remote_id TEXT, updated_at TEXT NOT NULL, sync_state TEXT NOT NULL';
const WATCHED = `position_ms INTEGER NOT NULL, duration_ms INTEGER, completed INTEGER NOT NULL DEFAULT 0,
  completed_at TEXT`;
/**
 * The defaults let the inserts below leave out both columns.
 */
const SCOPE = "account_id TEXT NOT NULL DEFAULT '', profile_id TEXT NOT NULL DEFAULT ''";

/** Progress before there were profiles, and as it stood later. */
const firstProgress = (name = 'playback_progress') =>
  `CREATE TABLE ${name} (${EPISODE}, ${SYNC}, ${WATCHED}, ${SNAPSHOT},
   PRIMARY KEY (provider, media_type, content_id, season_number, episode_number))`;
/**
 * The name is a parameter so that the same shape can also be made as the interim table of a
 * rebuild.
 */
const laterProgress = (name = 'playback_progress') =>
  `CREATE TABLE ${name} (${SCOPE}, ${EPISODE}, ${SYNC}, ${WATCHED}, ${SNAPSHOT}, PRIMARY KEY
   (account_id, profile_id, provider, media_type, content_id, season_number, episode_number))`;
const firstFavorites = `CREATE TABLE favorites (${TITLE}, ${SYNC}, created_at TEXT, ${SNAPSHOT},
  PRIMARY KEY (provider, media_type, content_id))`;

/**
 * `season` fills both number columns, and null becomes the SQL word for it: `watched('Film',
 * null)` has neither number, while `watched('Episode', 2)` is season 2, episode 2. SQLite counts
 * NULLs in such a primary key as distinct, which is why an old file can hold one film twice.
 */
const watched = (title: string, season: number | null, table = 'playback_progress') =>
  `INSERT INTO ${table} (provider, media_type, content_id, season_number, episode_number, updated_at,
   sync_state, position_ms, snapshot_title, snapshot_provider, snapshot_media_type)
   VALUES ('tmdb', 'movie', '603', ${season}, ${season}, '2025-01-01T00:00:00Z', 'synced', 5,
   '${title}', 'tmdb', 'movie')`;
const liked = `INSERT INTO favorites (provider, media_type, content_id, updated_at, sync_state,
  snapshot_title, snapshot_provider, snapshot_media_type)
  VALUES ('tmdb', 'movie', '603', '2025-01-01T00:00:00Z', 'synced', 'Liked', 'tmdb', 'movie')`;

/**
 * Leaves a file at the world's path as an earlier run would have, version included, and closes the
 * handle so that the app has to open the file afresh.
 */
async function leaveFile(version: number, statements: readonly string[]): Promise<void> {
  const handle = await world.databases.open(world.path);
  await world.databases.batch(
    handle,
    [...statements, `PRAGMA user_version = ${version}`].map((sql) => ({ sql })),
  );
  await world.databases.close(handle);
}

/**
 * Turns each row into one string, its values joined by a space, so that expectations stay short:
 * account `anna` and title `Film` give `anna Film`.
 */
async function texts(session: SqlSession, sql: string): Promise<string[]> {
  return (await session.query(sql)).map((row) => Object.values(row).join(' '));
}

/** Everything that a later write relies on: columns, keys, and the index. */
async function schema(session: SqlSession): Promise<string[][]> {
  // `pk` is a column's place in the primary key, counted from 1, or 0 outside it, so the order of
  // the key is compared too. Sorting by name leaves out the order of the columns, which may differ
  // in a table that was altered.
  const tables = ['playback_progress', 'favorites', 'epg_channel_bindings'];
  const parts = [
    'SELECT name FROM sqlite_master ORDER BY name',
    ...tables.map((table) => `SELECT name, pk FROM pragma_table_info('${table}') ORDER BY name`),
  ];
  return Promise.all(parts.map((sql) => texts(session, sql)));
}

const rebuilt = 'playback_progress__rebuild';
/**
 * Each entry holds a description, the version written to the file, the statements that fill it,
 * and the titles expected after opening. If only the interim table exists, its rows are the data.
 * If the old table is still there, it counts and `Half` is dropped. In the last file both rows
 * have the same `updated_at`, and the one inserted later is expected to stay.
 */
const oldFiles: [string, number, string[], string[]][] = [
  [
    'of the first version',
    1,
    [firstProgress(), firstFavorites, watched('Film', null), watched('Episode', 2), liked],
    ['Film', 'Episode'],
  ],
  [
    'that broke off before its new table was renamed',
    6,
    [laterProgress(rebuilt), watched('Film', null, rebuilt), watched('Episode', 1, rebuilt)],
    ['Film', 'Episode'],
  ],
  [
    'that broke off while its new table was filled',
    7,
    [
      firstProgress(),
      watched('Film', null),
      watched('Episode', 1),
      laterProgress(rebuilt),
      watched('Half', null, rebuilt),
    ],
    ['Film', 'Episode'],
  ],
  [
    'with one film twice',
    7,
    [firstProgress(), watched('Earlier', null), watched('Later', null)],
    ['Later'],
  ],
];

test.each(oldFiles)('a file %s opens with its rows', async (_, version, statements, titles) => {
  await leaveFile(version, statements);
  const database = await world.database();
  expect(await texts(database, 'SELECT snapshot_title FROM playback_progress')).toEqual(titles);

  // A second world without an old file supplies the schema to compare with, so a migrated file may
  // not differ from a new one.
  const fresh = await createWatchStateWorld();
  expect(await schema(database)).toEqual(await schema(await fresh.database()));
  await fresh.end();
});

/**
 * Goes through the repository, so the row is stored under the world's user, unlike the raw inserts
 * above, which name no scope.
 */
const like = () =>
  world.providers.read(favoritesRepositoryProvider).toggle({
    provider: 'tmdb',
    mediaType: 'movie',
    contentId: '603',
    updatedAt: world.now,
    syncState: 'pendingUpsert',
    snapshot: { title: 'Film', provider: 'tmdb', mediaType: 'movie' },
  });

test('an old favourite stays when a profile likes the same film', async () => {
  await leaveFile(1, [firstFavorites, liked]);
  await like();
  // The account belongs to the key, so both rows for film 603 can stand side by side: the old one
  // under the default scope, the new one under `anna`.
  expect(
    await texts(await world.database(), 'SELECT account_id, snapshot_title FROM favorites'),
  ).toEqual([' Liked', 'anna Film']);
});

test('all repositories share one handle, and a closed one is opened again without a change', async () => {
  const open = vi.spyOn(world.databases, 'open');
  // Counts only openings of the world's own file, as the spy sees those of other paths too.
  const openings = () => open.mock.calls.filter(([path]) => path === world.path).length;
  const readAll = () =>
    Promise.all([
      world.providers.read(playbackProgressRepositoryProvider).listInProgress(),
      world.providers.read(favoritesRepositoryProvider).listFavorites(),
      world.providers.read(epgBindingRepositoryProvider).bindingsByChannel(),
    ]);
  await readAll();
  expect(openings()).toBe(1);
  // SQLite raises `schema_version` with every change to the schema, so an equal number after the
  // second opening shows that nothing was rebuilt.
  const changes = await texts(await world.database(), 'PRAGMA schema_version');

  await world.providers.read(watchStateDatabaseProvider).close();
  await readAll();
  expect(openings()).toBe(2);
  expect(await texts(await world.database(), 'PRAGMA schema_version')).toEqual(changes);
});

test('a file with a little damage inside is kept aside, and a new one takes its place', async () => {
  await like();
  await damageRows(world.providers.read(watchStateDatabaseProvider), 'favorites');
  const favorites = world.providers.read(favoritesRepositoryProvider);
  // The first read meets the damage and fails. By the second, a new file is in place, and the
  // liked film is not in it.
  await expect(favorites.listFavorites()).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
  expect(await favorites.listFavorites()).toEqual([]);
  const names = await readdir(dirname(world.path));
  expect(names.filter((name) => name.includes('orvy_sync.db.damaged-'))).toHaveLength(1);
});

test('a film has one row in each profile, whoever writes it', async () => {
  const database = await world.database();
  // Raw SQL bypasses the repositories, so the table itself must refuse the second row. The primary
  // key would not, since season and episode are NULL here; the refusal needs a unique rule that
  // treats them as equal.
  await database.execute(watched('First', null));
  await expect(database.execute(watched('Second', null))).rejects.toThrow(/UNIQUE/);
});
