import { syncEngineRunProvider } from '../src/account/sync/sync_runner.ts';
import { apiClientProvider } from '../src/core/backend/api_client_provider.ts';
import { backendUrlProvider } from '../src/core/backend/backend_url.ts';
import { hostProvider } from '../src/core/environment/host_provider.ts';
import { syncQueueStoreProvider } from '../src/core/outbox/sync_queue_store.ts';
import { signedInSessionProvider } from '../src/core/session/account_session.ts';
import { selectedProfileIdProvider } from '../src/core/session/selected_profile_id.ts';
import { sessionOf } from '../src/core/session/testing/session_of.ts';
import { replaceRow } from '../src/core/storage/replace_row.ts';
import type { SqlRow } from '../src/platform/host/databases.ts';
import type { Host } from '../src/platform/host/host.ts';
import type { JsonObject } from '../src/platform/json/json_object.ts';
import {
  asyncProvider,
  AsyncValue,
  override,
  overrideValue,
  ProviderContainer,
} from '../src/platform/providers/providers.ts';
import { progressRow } from '../src/watch_state/playback_progress_record.ts';
import { readRemoteProgress } from '../src/watch_state/remote_progress.ts';
import { watchStateDatabaseProvider } from '../src/watch_state/watch_state_database.ts';
import { startTemporaryHost } from '../test/temporary_host.ts';
import { StandInServer } from '../test/world/stand_in_server.ts';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';

/**
 * With 200 changes to a page this makes 10,000 positions, a number that the name of the
 * measurement repeats as text.
 */
const PAGE_COUNT = 50;
const PAGE_SIZE = 200;
const ROUNDS = 9;
const CHANGES = '/v1/sync/changes';

/** How long people wait when their profile first comes to a device, against only fetching and storing it. */
export async function measure(): Promise<Measurement[]> {
  const pages = Array.from({ length: PAGE_COUNT }, (_, page) => makePage(page));
  // Each body names the cursor of the next one: the first answers with "1", and the last, at index
  // 49, with "50" and has_more false, which tells the client to stop.
  const bodies = pages.map((changes, page) =>
    JSON.stringify({ changes, cursor: String(page + 1), has_more: page + 1 < PAGE_COUNT }),
  );
  // The cursor is the index of the body, and a request without one gets the first page.
  const backend = (await StandInServer.start())
    .serve(CHANGES, ({ query }) => ({ body: bodies[Number(query.get('cursor') ?? 0)] }))
    .serve(/select$/, { body: '{}' });
  const { host, end } = await startTemporaryHost();
  const app = await openApp(host, backend.origin);
  // Converted before any clock starts, so the bare way pays for fetching and storing alone.
  const rows = pages.map((changes) => changes.map(rowOf));
  const ratios: number[] = [];
  try {
    // In turns: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      const alone = await timed(app, () => fetchAndStore(app, rows));
      const synced = await timed(app, () => app.read(syncEngineRunProvider)({ force: true }));
      // A ratio of two neighbouring runs, of which the median counts: 900 ms after 300 ms gives 3,
      // whatever the other rounds took.
      ratios.push(synced / alone);
    }
  } finally {
    // The app goes first, while the host and the server that it uses are still there.
    app.dispose();
    await end();
    await backend.close();
  }
  return [
    {
      name: 'A first sync of 10,000 positions, against fetching and storing them',
      value: median(ratios),
      unit: 'times',
      atMost: 4,
    },
  ];
}

type App = ProviderContainer;

interface RemotePosition {
  readonly identity: JsonObject;
  readonly data: JsonObject;
}

async function openApp(host: Host, backendUrl: string): Promise<App> {
  const app = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      overrideValue(signedInSessionProvider, AsyncValue.data(sessionOf('anna'))),
      override(
        backendUrlProvider,
        asyncProvider(() => backendUrl),
      ),
    ],
  });
  await app.read(apiClientProvider).setTokens(sessionOf('anna').tokens);
  app.read(selectedProfileIdProvider.notifier).select('kids');
  return app;
}

/** On a device that knows nothing of the profile. */
async function timed(app: App, work: () => Promise<void>): Promise<number> {
  const database = await app.read(watchStateDatabaseProvider).open();
  await database.execute('DELETE FROM playback_progress');
  // Without this, a later round could go on from the cursor of the last page and fetch nothing.
  await app.read(syncQueueStoreProvider).clearAllCursors();
  const start = performance.now();
  await work();
  const duration = performance.now() - start;
  const [row] = await database.query('SELECT COUNT(*) AS count FROM playback_progress');
  // Guards both ways: a run that stores too little must fail and not count as fast.
  if (row?.count !== PAGE_COUNT * PAGE_SIZE) throw new Error('Not all positions are there.');
  return duration;
}

/**
 * Takes the pages strictly one after another, as a client that learns each cursor from the answer
 * before must do. The answers are fetched but not used, since the rows are ready.
 */
async function fetchAndStore(app: App, pages: readonly (readonly SqlRow[])[]): Promise<void> {
  const client = app.read(apiClientProvider);
  const database = await app.read(watchStateDatabaseProvider).open();
  for (const [page, rows] of pages.entries()) {
    await client.getJson(CHANGES, { query: { cursor: String(page) }, authenticated: true });
    // The columns come from the first row of the page and the values go in by position, so all
    // rows must have the same keys in the same order.
    await database.executeMany(
      replaceRow('playback_progress', rows[0] ?? {}).sql,
      rows.map((row) => Object.values(row)),
    );
  }
}

/**
 * Identity and data are laid into one object, as readRemoteProgress takes them, and the app's own
 * functions make the row from it.
 */
function rowOf({ identity, data }: RemotePosition): SqlRow {
  const scope = { accountId: 'anna', profileId: 'kids' };
  return progressRow(scope, readRemoteProgress({ ...identity, ...data }));
}

function makePage(page: number): RemotePosition[] {
  return Array.from({ length: PAGE_SIZE }, (_, index) => {
    // Counts on across the pages, so no position occurs twice. Index 7 of page 2 is number 407:
    // content "1008", episode 7, completed, since 407 % 3 is 2. Every third position, from 0 on,
    // is unfinished.
    const episode = page * PAGE_SIZE + index;
    return {
      kind: 'progress',
      identity: {
        provider: 'tmdb',
        media_type: 'episode',
        content_id: String(1000 + Math.floor(episode / 50)),
        season_number: 1,
        episode_number: episode % 50,
      },
      updated_at: new Date(1_790_000_000_000 + episode * 60_000).toISOString(),
      data: { position_seconds: 1200, duration_seconds: 2400, completed: episode % 3 > 0 },
      origin_device: 'orvy-1',
      seq: episode,
    };
  });
}
