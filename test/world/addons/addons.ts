/*
 * Puts several addons on one server, each told apart by the first part of its path, and returns
 * their base addresses. The documents go out as plain JSON, gzipped JSON or Latin-1 JSON, and the
 * evening addon alone uses all three. Its streams are built anew for each request around the
 * address of the film.
 */
import { gzipSync } from 'node:zlib';
import { jsonAnswer } from '../backend/answers.ts';
import type { Answer, StandInServer } from '../stand_in_server.ts';
import {
  eveningManifest,
  harbourSeries,
  meadow,
  morningManifest,
  shows,
  streamsOf,
  summer,
  tonight,
} from './addon_documents.ts';

export interface AddonsPartner {
  readonly server: StandInServer;
  /** A good addon. */
  readonly url: string;
  /** The same where it was before: it sends everybody on. */
  readonly oldUrl: string;
  /** A web page that is no addon. */
  readonly pageUrl: string;
  /** The addon that lists the episodes of series. */
  readonly catalogueUrl: string;
}

/** Addons on one server, each below a path of its own. */
export function startAddons(server: StandInServer, filmUrl: string): AddonsPartner {
  // An episode keeps its colons encoded in a stream path, as in tt2000001%3A1%3A2; the pattern
  // does not match bare colons. Below /old/ only the first part of the target changes, so
  // /old/manifest.json leads to /evening/manifest.json.
  server
    .serve('/evening/manifest.json', zipped(eveningManifest))
    .serve('/evening/catalog/movie/tonight.json', jsonAnswer(tonight))
    .serve('/evening/catalog/series/shows.json', inLatin1(shows))
    .serve('/evening/meta/movie/tt1000002.json', jsonAnswer(meadow))
    .serve('/evening/meta/series/tt2000001.json', jsonAnswer(summer))
    .serve(/^\/evening\/stream\/(movie|series)\/tt\d+(%3A\d+%3A\d+)?\.json$/, () =>
      jsonAnswer(streamsOf(filmUrl)),
    )
    .serve('/morning/manifest.json', zipped(morningManifest))
    .serve(/^\/old\//, ({ target }) => ({
      status: 301,
      headers: { location: target.replace('/old/', '/evening/') },
    }))
    .serve(/^\/page\//, { headers: { 'content-type': 'text/html' }, body: '<html>Hello</html>' })
    .serve('/catalogue/meta/series/tt2000001.json', zipped(harbourSeries));
  // These are bases without a slash at the end, to which paths like /manifest.json are added. The
  // catalogue has no manifest here, only the one series.
  return {
    server,
    url: `${server.origin}/evening`,
    oldUrl: `${server.origin}/old`,
    pageUrl: `${server.origin}/page`,
    catalogueUrl: `${server.origin}/catalogue`,
  };
}

/**
 * A client must unpack the body before it reads the JSON, as content-encoding tells it.
 */
function zipped(document: object): Answer {
  return {
    headers: { 'content-type': 'application/json; charset=utf-8', 'content-encoding': 'gzip' },
    body: gzipSync(JSON.stringify(document)),
  };
}

function inLatin1(document: object): Answer {
  // Latin-1 has one byte for a character, so the document must stay within U+00FF. É becomes the
  // single byte C9, and whoever reads the body as UTF-8 gets a broken name.
  return {
    headers: { 'content-type': 'application/json; charset=ISO-8859-1' },
    body: Buffer.from(JSON.stringify(document), 'latin1'),
  };
}
