/*
 * Builds a world for tests of live TV on top of the one for sources, adding fake time, a signed-in
 * session and a selected profile. Its methods share the provider container of that world. Indexing
 * writes channels to the catalogue and then tells the providers, so a test sees the change in the
 * same way as the app. Whoever creates a world has to end it.
 */
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import { asyncProvider, type Override, override } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { channelOf, replaceBy } from '../catalog/testing/channels.ts';

export interface LiveWorld extends SourcesWorld {
  readonly time: FakeTime;
  /** Adds an active source, or reads it again, as an indexing job does. */
  index(sourceId: string, channels: readonly Partial<LiveChannel>[]): Promise<void>;
  /** The selected profile of Anna's account; with none she is like a guest. */
  selectProfile(id: string | undefined): void;
}

/** Live TV over the files and databases of a real host. */
export async function createLiveWorld(overrides: readonly Override[] = []): Promise<LiveWorld> {
  const time = new FakeTime();
  const world = await createSourcesWorld([
    override(
      signedInSessionProvider,
      asyncProvider(() => sessionOf('anna')),
    ),
    ...time.overrides,
    ...overrides,
  ]);
  const { providers } = world;
  const selectProfile = (id: string | undefined) =>
    providers.read(selectedProfileIdProvider.notifier).select(id);
  // A profile is selected from the start, so a test of a guest has to call selectProfile with
  // undefined first.
  selectProfile('kids');
  // The spread comes first, so that the members after it, such as end, replace those of the same
  // name.
  return {
    ...world,
    time,
    selectProfile,
    async index(sourceId, channels) {
      const sources = providers.read(sourcesRepositoryProvider);
      // A second call with the same id keeps the stored source and only writes its channels anew.
      if (!(await sources.findById(sourceId))) await sources.upsertSource(sourceOf(sourceId));
      // The caller's values are spread last and win over the source's id. The index gives each
      // channel a different first argument.
      await replaceBy(
        providers.read(liveCatalogDbProvider),
        channels.map((values, index) => channelOf(`${index}`, { sourceId, ...values })),
        sourceId,
      );
      // Comes after the write: whoever reads again because of the new revision would otherwise
      // still find the old channels.
      providers.read(liveCatalogRevisionProvider.notifier).increment();
      await providers.read(sourcesNotifierProvider.notifier).reloadList();
    },
    async end() {
      // The container goes first, while the world beneath it is still there for whatever the
      // providers do on disposal.
      providers.dispose();
      await world.end();
    },
  };
}
