/*
 * Starts all partners, one server after the other, and hands them out as one object with a single
 * way to close them. The media server comes first, because the addons, both panels and the
 * playlists are given its addresses. Stremio in turn needs the addons.
 */
import type { AddonsPartner } from './addons/addons.ts';
import { startAddons } from './addons/addons.ts';
import type { BackendPartner } from './backend/backend.ts';
import { startBackend } from './backend/backend.ts';
import { serveFilmDatabase } from './film_database/film_database.ts';
import { serveFilmPictures } from './film_database/film_pictures.ts';
import type { GuidesPartner } from './guides/guides.ts';
import { startGuides } from './guides/guides.ts';
import type { MediaPartner } from './media/media.ts';
import { startMedia } from './media/media.ts';
import type { PlaylistsPartner } from './playlists/playlists.ts';
import { startPlaylists } from './playlists/playlists.ts';
import { StandInServer } from './stand_in_server.ts';
import type { StremioPartner } from './stremio/stremio.ts';
import { startStremio } from './stremio/stremio.ts';
import { kidsChannels } from './xtream/panel_lists.ts';
import type { XtreamPartner } from './xtream/xtream.ts';
import { startXtream } from './xtream/xtream.ts';

/** The partners of Orvy on loopback, each in a folder and on a server of its own. */
export interface World {
  readonly media: MediaPartner;
  readonly backend: BackendPartner;
  readonly addons: AddonsPartner;
  readonly guides: GuidesPartner;
  readonly xtream: XtreamPartner;
  /** Another panel, which numbers its groups in its own way. */
  readonly kidsXtream: XtreamPartner;
  readonly playlists: PlaylistsPartner;
  /** For pictures of films and series: what `--images` takes. */
  readonly pictures: StandInServer;
  readonly stremio: StremioPartner;
  close(): Promise<void>;
}

/** Ports count up from the first one, or are any free ones. */
export async function startWorld(firstPort?: number): Promise<World> {
  // In the order of their start; its length gives the next port, and close() goes through it.
  const servers: StandInServer[] = [];
  const nextServer = async (): Promise<StandInServer> => {
    // From 4000, media gets 4000, the backend 4001 and the kids' panel, as the ninth, 4008. A port
    // that is taken is replaced by any free one, so read the origin from the server. Calls must be
    // awaited in turn, since the list grows only after a start; moving a line below changes the
    // ports.
    const port = firstPort === undefined ? 0 : firstPort + servers.length;
    const server = await StandInServer.start(port);
    servers.push(server);
    return server;
  };
  const media = await startMedia(await nextServer());
  const backend = startBackend(await nextServer());
  // Shares the backend's server, so it takes no port of its own.
  serveFilmDatabase(backend.server);
  const addons = startAddons(await nextServer(), media.filmUrl);
  return {
    media,
    backend,
    addons,
    guides: startGuides(await nextServer()),
    xtream: startXtream(await nextServer(), media.server.origin),
    playlists: startPlaylists(await nextServer(), media.server.origin),
    pictures: serveFilmPictures(await nextServer()),
    stremio: startStremio(await nextServer(), addons),
    kidsXtream: startXtream(await nextServer(), media.server.origin, kidsChannels),
    async close() {
      await Promise.all(servers.map((server) => server.close()));
    },
  };
}
