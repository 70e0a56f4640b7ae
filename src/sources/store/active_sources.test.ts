/*
 * Stores three sources and checks which ids count as unread. The list of active sources drops
 * 'off', the check for indexed kinds drops 'addon', and 'panel' is left because it was never
 * indexed.
 */
import { expect, onTestFinished, test } from 'vitest';
import { sourceOf } from '../testing/source_of.ts';
import { createSourcesWorld } from '../testing/sources_world.ts';
import { unreadSourceIdsProvider } from './active_sources.ts';
import { sourcesRepositoryProvider } from './sources_repository.ts';

test('only what can be read is waited for: no addon, and nothing that is off', async () => {
  const world = await createSourcesWorld();
  onTestFinished(() => world.end());
  const { providers } = world;
  const sources = providers.read(sourcesRepositoryProvider);
  await sources.upsertSource(sourceOf('panel'));
  await sources.upsertSource(sourceOf('addon', { type: 'stremio' }));
  await sources.upsertSource(sourceOf('off', { isActive: false }));
  expect(await providers.read(unreadSourceIdsProvider.future)).toEqual(['panel']);
});
