import { startTemporaryHost } from '../../../../test/temporary_host.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { startXtream, type XtreamPartner } from '../../../../test/world/xtream/xtream.ts';
import type { Host } from '../../../platform/host/host.ts';

export interface PanelWorld {
  readonly host: Host;
  readonly panel: XtreamPartner;
  /** The actions that the panel was asked for, in order. */
  actions(): (string | null)[];
  end(): Promise<void>;
}

/** A panel and the host that asks it. */
export async function createPanelWorld(): Promise<PanelWorld> {
  const { host, end } = await startTemporaryHost();
  const server = await StandInServer.start();
  return {
    host,
    panel: startXtream(server),
    actions: () => server.requests.map(({ query }) => query.get('action')),
    async end() {
      await end();
      await server.close();
    },
  };
}
