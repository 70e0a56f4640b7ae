import { type AddonsPartner, startAddons } from '../../../../test/world/addons/addons.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { createSourcesWorld, type SourcesWorld } from '../../testing/sources_world.ts';

export interface AddonsWorld extends SourcesWorld {
  readonly addons: AddonsPartner;
}

/** Sources and some addons. */
export async function createAddonsWorld(): Promise<AddonsWorld> {
  const world = await createSourcesWorld();
  const addons = startAddons(await StandInServer.start(), 'http://films.test/harbour.mkv');
  return {
    ...world,
    addons,
    async end() {
      await world.end();
      await addons.server.close();
    },
  };
}
