/*
 * Builds the surroundings in which tests let the indexing coordinator read sources from a local
 * HTTP server. A source goes in through `addPanel` or `addPlaylist`, which store its record and
 * reload the list; a sync of the coordinator then fetches its content from the server. Playlist
 * text is looked up at each request, so `setPlaylist` between two syncs changes what the second
 * one reads. Results are seen in the server's request log and in the two catalogues. A test has to
 * call `end` when it is done.
 */
import { gzipSync } from 'node:zlib';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startXtream, type XtreamPartner } from '../../../test/world/xtream/xtream.ts';
import { connections } from '../../app/connections.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import type { Override } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import {
  type SourceIndexingCoordinator,
  sourceIndexingCoordinatorProvider,
} from '../source_indexing_coordinator.ts';

export interface IndexingWorld extends SourcesWorld {
  readonly time: FakeTime;
  readonly server: StandInServer;
  readonly panel: XtreamPartner;
  readonly coordinator: SourceIndexingCoordinator;
  addPanel(id: string, fields?: Partial<SourceRecord>): Promise<void>;
  /** A playlist with these names: titles are those that end in a file's. */
  addPlaylist(id: string, names: readonly string[]): Promise<void>;
  /** What the playlist of a source says from now on. */
  setPlaylist(id: string, names: readonly string[]): void;
  record(id: string): Promise<SourceRecord | undefined>;
  /** How often the panel's films were asked for: once in each run. */
  runs(): number;
  /** The indexed titles and live channels of a source. */
  counts(id: string): Promise<{ titles: number; channels: number }>;
}

/** Sources on stand-in servers, indexed by real jobs over a real host, in a time that the test drives. */
export async function createIndexingWorld(
  overrides: readonly Override[] = [],
): Promise<IndexingWorld> {
  // Its partners and jobs live today.
  const time = new FakeTime(new Date().toISOString());
  const world = await createSourcesWorld([...connections, ...time.overrides, ...overrides]);
  const { providers } = world;
  const server = await StandInServer.start();
  const panel = startXtream(server);
  // Keyed by the request path, so the playlist of source `a` stands under `/a.m3u`.
  const playlists = new Map<string, string>();
  // The pattern takes ids of letters, digits and underscores; one with a hyphen gets no playlist
  // from here. A path without an entry is answered with an empty but valid playlist, not with an
  // error.
  server.serve(/^\/\w+\.m3u$/, ({ path }) => ({
    headers: { 'content-encoding': 'gzip' },
    body: gzipSync(playlists.get(path) ?? '#EXTM3U\n'),
  }));
  const sources = providers.read(sourcesRepositoryProvider);
  // The list is reloaded after the write, or it would still lack the new record.
  const add = async (id: string, fields: Partial<SourceRecord>): Promise<void> => {
    await sources.upsertSource(sourceOf(id, fields));
    await providers.read(sourcesNotifierProvider.notifier).reloadList();
  };
  const setPlaylist = (id: string, names: readonly string[]): void => {
    // `Film 1.mp4` becomes a line `#EXTINF:-1,Film 1.mp4` and an address ending in
    // `/Film%201.mp4`, so the file ending survives in the address.
    const entries = names.map((name) => `#EXTINF:-1,${name}\n${server.origin}/${encodeURI(name)}`);
    playlists.set(`/${id}.m3u`, ['#EXTM3U', ...entries, ''].join('\n'));
  };
  return {
    ...world,
    time,
    server,
    panel,
    coordinator: providers.read(sourceIndexingCoordinatorProvider),
    // `fields` comes last, so a test can replace even the panel's `configValues`.
    addPanel: (id, fields) => add(id, { configValues: panel.config, ...fields }),
    async addPlaylist(id, names) {
      // The text is set before the source is listed, so whoever reads the source at once finds its
      // entries.
      setPlaylist(id, names);
      await add(id, { type: 'm3u', configValues: { m3uUrl: `${server.origin}/${id}.m3u` } });
    },
    setPlaylist,
    record: (id) => sources.findById(id),
    // Counts since the server started and over all panel sources together, since they share this
    // server.
    runs: () =>
      server.requests.filter(({ query }) => query.get('action') === 'get_vod_streams').length,
    async counts(id) {
      return {
        titles: (await providers.read(searchIndexRepositoryProvider).countsForSource(id)).total,
        channels: await providers.read(liveCatalogDbProvider).countBySources([id]),
      };
    },
    // Replaces the `end` that was spread in from `world`, and calls that one in between. The
    // providers go first, which cancels the coordinator's timers, and the server last, so that it
    // is still there while the others shut down.
    async end() {
      providers.dispose();
      await world.end();
      await server.close();
    },
  };
}
