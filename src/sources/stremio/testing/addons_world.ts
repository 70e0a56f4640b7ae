/*
 * Adds a running addon server to the world of sources, for tests that need both. Whoever creates
 * it must call `end`, which closes the two together.
 */
import { type AddonsPartner, startAddons } from '../../../../test/world/addons/addons.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import type { Override } from '../../../platform/providers/providers.ts';
import { createSourcesWorld, type SourcesWorld } from '../../testing/sources_world.ts';

export interface AddonsWorld extends SourcesWorld {
  readonly addons: AddonsPartner;
}

/** Sources and some addons. */
export async function createAddonsWorld(overrides?: readonly Override[]): Promise<AddonsWorld> {
  const world = await createSourcesWorld(overrides);
  const addons = startAddons(await StandInServer.start(), 'http://films.test/harbour.mkv');
  return {
    ...world,
    addons,
    // Stands after the spread, so it replaces the `end` of the inner world and has to call that
    // itself.
    async end() {
      await world.end();
      await addons.server.close();
    },
  };
}
