import { mkdtemp } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { accountBootstrapProvider } from '../src/account/auth/account_bootstrap.ts';
import { profileSessionProvider } from '../src/account/profiles/profile_session.ts';
import { rememberedProfileProvider } from '../src/account/profiles/remembered_profile.ts';
import { AppCore } from '../src/account/testing/app_core.ts';
import { searchIndexRepositoryProvider } from '../src/catalog/search_index/search_index_providers.ts';
import { entryOf } from '../src/catalog/search_index/testing/entries.ts';
import { userScopeReaderProvider } from '../src/core/session/user_scope.ts';
import type { ProviderContainer } from '../src/platform/providers/providers.ts';
import type { SearchIndexEntry } from '../src/sources/offer/search_index_entry.ts';
import { sourcesRepositoryProvider } from '../src/sources/store/sources_repository.ts';
import { sourceOf } from '../src/sources/testing/source_of.ts';
import { playbackProgressRepositoryProvider } from '../src/watch_state/playback_progress_repository.ts';
import { progressOf } from '../src/watch_state/testing/records.ts';
import { toggleFavorite } from '../src/watch_state/toggle_favorite.ts';
import { startBackend } from '../test/world/backend/backend.ts';
import { StandInServer } from '../test/world/stand_in_server.ts';

const TITLES = 200_000;
const PIECE = 10_000;
const OWN_TITLES = 12;

export interface LongUsedDevice {
  readonly folder: string;
  readonly backendUrl: string;
}

/**
 * The device of somebody who has used Orvy for long, and whose backend is away now. To be imported when it
 * is needed: the app's code can't load its later parts once the import has ended.
 */
export const device = await makeDevice();

async function makeDevice(): Promise<LongUsedDevice> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const backend = startBackend(await StandInServer.start());
  const core = await AppCore.startSignedIn({ dataFolder: join(folder, 'data'), backend });
  try {
    const { providers } = core;
    await providers.read(accountBootstrapProvider.future);
    await providers.read(profileSessionProvider.notifier).select('anna');
    await providers.read(rememberedProfileProvider.notifier).setRemembered({ profileId: 'anna' });
    await fillLists(providers);
    const source = sourceOf('panel', {
      indexState: 'ready',
      configValues: { baseUrl: backend.url },
    });
    await providers.read(sourcesRepositoryProvider).upsertSource(source);
    await providers.read(searchIndexRepositoryProvider).stageAndReplace('panel', async (write) => {
      for (let first = 0; first < TITLES; first += PIECE) await write(titlesFrom(first));
    });
  } finally {
    await core.stop();
    await backend.server.close();
  }
  return { folder, backendUrl: backend.url };
}

async function fillLists(providers: ProviderContainer): Promise<void> {
  const scope = await providers.read(userScopeReaderProvider)();
  if (!scope) throw new Error('Nobody is signed in.');
  const ids = Array.from({ length: OWN_TITLES }, (_, index) => `movie:${410_000 + index}`);
  const begun = ids.map((id) =>
    progressOf(id, { positionMs: 60_000, durationMs: 6_000_000, syncState: 'pendingUpsert' }),
  );
  await providers.read(playbackProgressRepositoryProvider).store(scope, begun);
  for (const contentId of ids) {
    const title = { provider: 'tmdb', mediaType: 'movie' };
    await toggleFavorite(
      providers,
      { ...title, contentId },
      { ...title, title: `Film ${contentId}` },
    );
  }
}

/** Four films to each series. */
function titlesFrom(first: number): SearchIndexEntry[] {
  return Array.from({ length: PIECE }, (_, index) => {
    const number = first + index;
    return entryOf(`Evening Title ${number}`, {
      sourceId: 'panel',
      mediaKind: number % 5 ? 'movie' : 'series',
      posterUrl: `http://127.0.0.1:9/${number}.jpg`,
    });
  });
}
