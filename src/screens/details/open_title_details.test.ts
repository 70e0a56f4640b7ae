/*
 * Checks which location and which hint a title is opened with, and that opening it twice in a row
 * adds one page. Each case starts a fresh router at home, makes the same call twice and reads the
 * router's state.
 */
import { expect, test } from 'vitest';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { MountedPage } from '../../platform/navigator/mounted_page.ts';
import { instantKind } from '../../platform/navigator/page.ts';
import { Router } from '../../platform/navigator/router.ts';
import { DetailsRouteHint } from './details_route_hint.ts';
import { openRemoteTitleDetails } from './open_title_details.ts';

const page = () => ({ kind: instantKind, content: null });

function openHome() {
  const routes = ['/home', '/details/:id', '/series/:id'].map((path) => ({ path, page }));
  const router = new Router({ routes, initialLocation: '/home', errorPage: page });
  return { router, home: new MountedPage(router, undefined, router.entries[0]!, true) };
}

const film: TmdbListItem = {
  key: 'movie:603',
  title: 'The Lamp',
  overview: '',
  provider: 'tmdb',
  mediaType: 'movie',
  genreIds: [],
};

// A key is percent-encoded, so that the slash of a/b becomes %2F and stays within one path
// segment. Without artwork there is no hint at all, and a lone poster takes the place of the
// backdrop.
test.each([
  [film, undefined, '/details/movie%3A603?provider=tmdb', undefined],
  [
    { ...film, key: 'a/b', mediaType: 'tv', provider: 'stremio_catalog', posterUrl: 'p' } as const,
    undefined,
    '/series/a%2Fb?provider=stremio_catalog',
    new DetailsRouteHint(undefined, undefined, 'p'),
  ],
  [
    { ...film, posterUrl: 'p', backdropUrl: 'b' },
    'card',
    '/details/movie%3A603?provider=tmdb',
    new DetailsRouteHint('card', 'p', 'b'),
  ],
])('%o with the tag %s opens at %s', (title, heroTag, location, extra) => {
  const { router, home } = openHome();
  openRemoteTitleDetails(home, title, heroTag);
  openRemoteTitleDetails(home, title, heroTag);
  expect(router.state).toMatchObject({ location, extra });
  // One pop has to use up the history, otherwise the second call pushed a page too.
  expect(router.pop() && router.canPop()).toBe(false);
});
