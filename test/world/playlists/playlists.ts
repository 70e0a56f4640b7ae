import { packedAnswer } from '../packed_answer.ts';
import type { StandInServer } from '../stand_in_server.ts';
import { messyPlaylist } from './messy_playlist.ts';

export interface PlaylistsPartner {
  readonly server: StandInServer;
  /** By name; each is served at "/NAME.m3u", and more can be added. */
  readonly files: Record<string, string | Uint8Array>;
  /** A personal link, as providers send it: it leads on to the messy playlist. */
  readonly linkUrl: string;
  urlOf(name: string): string;
}

/** A provider of playlists, whose streams lie on the media server. */
export function startPlaylists(server: StandInServer, mediaOrigin = ''): PlaylistsPartner {
  const urlOf = (name: string): string => `${server.origin}/${name}.m3u`;
  const files: PlaylistsPartner['files'] = {
    messy: messyPlaylist(mediaOrigin),
    empty: '#EXTM3U\n',
    // Providers greet expired links with a page and a success.
    login:
      '<!DOCTYPE html>\n<html>\n<title>Sign in</title>\n<a href="/login">Sign in</a>\n</html>\n',
  };
  server
    .serve('/get.php', { status: 302, headers: { location: urlOf('messy') } })
    .serve(/^\/\w+\.m3u$/, (request) => {
      const file = files[request.path.slice(1, -'.m3u'.length)];
      return file === undefined
        ? { status: 404, body: 'No such playlist' }
        : packedAnswer(request, file);
    });
  return { server, files, linkUrl: `${server.origin}/get.php?username=anna&type=m3u_plus`, urlOf };
}
