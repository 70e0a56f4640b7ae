import type { HostHttp } from '../../src/platform/host/http.ts';

const PUBLIC_SERVER = 'https://image.tmdb.org/';

/**
 * Fetches the pictures of films and series from another server, if one is named. Their addresses stay
 * those of the public one wherever they are kept.
 */
export function withFilmPicturesFrom(server: string | undefined, http: HostHttp): HostHttp {
  if (server === undefined) return http;
  return {
    send: (request, signal) => http.send({ ...request, url: placed(request.url, server) }, signal),
  };
}

function placed(url: string, server: string): string {
  return url.startsWith(PUBLIC_SERVER) ? `${server}/${url.slice(PUBLIC_SERVER.length)}` : url;
}
