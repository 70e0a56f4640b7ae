/*
 * Builds a world for tests of streams: the indexing world, joined by a film database and an addon
 * server of its own. Playlists are kept as texts in memory and served by the world's server, so
 * that adding titles goes through a real sync of a source. Tests add sources first, then open
 * candidates and read what was shown, and finally end the world, which closes the added servers,
 * too.
 */
import { type AddonsPartner, startAddons } from '../../../test/world/addons/addons.ts';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { backendUrlProvider } from '../../core/backend/backend_url.ts';
import { createIndexingWorld, type IndexingWorld } from '../../indexing/testing/indexing_world.ts';
import {
  type AsyncProvider,
  asyncProvider,
  override,
  type Override,
} from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import type { TitleStreamCandidates } from '../discovery/title_stream_candidates.ts';

export interface StreamsWorld extends IndexingWorld {
  /** Below "/tmdb/", where the backend would be. */
  readonly filmDatabase: StandInServer;
  readonly addons: AddonsPartner;
  /** Adds a playlist of films and episodes, or changes it, and indexes these titles. */
  addTitles(
    id: string,
    titles: readonly string[],
    addressOf?: (place: number) => string,
  ): Promise<void>;
  /**
   * Only saves the source and reloads the list; unlike addTitles it starts no sync.
   */
  addAddon(id: string, baseUrl?: string): Promise<void>;
  /** Opens a title, and keeps it open; the answer tells what it has shown so far. */
  open(candidates: AsyncProvider<TitleStreamCandidates>): () => readonly TitleStreamCandidates[];
}

/** Sources, a film database and addons, all on loopback, with the app over a real host. */
export async function createStreamsWorld(
  overrides: readonly Override[] = [],
): Promise<StreamsWorld> {
  const filmDatabase = await StandInServer.start();
  serveFilmDatabase(filmDatabase);
  const addons = startAddons(await StandInServer.start(), 'http://films.test/lamp.1080p.mkv');
  const backendUrl = override(
    backendUrlProvider,
    asyncProvider(() => filmDatabase.origin),
  );
  const world = await createIndexingWorld([backendUrl, ...overrides]);
  const { providers, server } = world;
  const playlists = new Map<string, string>();
  // Looks the text up at each request, so a playlist changed later is served in its new form; an
  // unknown path gets an empty body.
  server.serve(/^\/titles\//, ({ path }) => ({ body: playlists.get(path) ?? '' }));
  const addSource = async (id: string, fields: Partial<SourceRecord>): Promise<void> => {
    await providers.read(sourcesRepositoryProvider).upsertSource(sourceOf(id, fields));
    // The record went straight to the repository, so the list held by the notifier has to be read
    // again.
    await providers.read(sourcesNotifierProvider.notifier).reloadList();
  };
  return {
    ...world,
    filmDatabase,
    addons,
    async addTitles(id, titles, addressOf = (place) => `${server.origin}/anna/lamp/${place}.mkv`) {
      const entries = titles.map(
        (title, place) => `#EXTINF:-1 group-title="Films",${title}\n${addressOf(place)}`,
      );
      // Has to be in place before the sync below asks for it. The same id replaces the earlier
      // text: titles left out are no longer in the playlist.
      playlists.set(`/titles/${id}.m3u`, ['#EXTM3U', ...entries, ''].join('\n'));
      await addSource(id, {
        type: 'm3u',
        configValues: { m3uUrl: `${server.origin}/titles/${id}.m3u` },
      });
      await world.coordinator.syncNow(id);
    },
    addAddon: (id, baseUrl = addons.url) =>
      addSource(id, { type: 'stremio', configValues: { baseUrl } }),
    open(candidates) {
      const shown: TitleStreamCandidates[] = [];
      providers.listen(
        candidates,
        ({ isLoading, value }) => {
          // Values that come while loading are left out, so only settled answers are kept, in
          // their order.
          if (!isLoading && value) shown.push(value);
        },
        { immediate: true },
      );
      // Hands out the growing list itself, not a copy: an answer read earlier gains what is shown
      // later.
      return () => shown;
    },
    // Stands after the spread of world and so replaces its end, which is called first, while the
    // servers it may still talk to are open.
    async end() {
      await world.end();
      await Promise.all([filmDatabase.close(), addons.server.close()]);
    },
  };
}
