/*
 * Checks the location and the hint with which a title's page opens, and that pressing twice opens
 * it once.
 */
import { expect, test } from 'vitest';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { DetailsRouteHint } from './details_route_hint.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';
import { openTestHome } from './testing/open_test_home.ts';

const film: TmdbListItem = {
  key: 'movie:603',
  title: 'The Lamp',
  overview: '',
  provider: 'tmdb',
  mediaType: 'movie',
  genreIds: [],
};

// In the second case the colons of the id stay readable while its slashes and question mark are
// escaped. Its poster serves only as artwork, since there is no tag; the third has both tag and
// poster, so the hint keeps all three.
test.each([
  [film, undefined, '/details/movie:603?provider=tmdb', undefined],
  [
    {
      ...film,
      key: 'local:http://tv/a.mkv?b',
      mediaType: 'tv',
      provider: 'stremio_catalog',
      posterUrl: 'p',
    } as const,
    undefined,
    '/series/local:http:%2F%2Ftv%2Fa.mkv%3Fb?provider=stremio_catalog',
    new DetailsRouteHint(undefined, undefined, 'p'),
  ],
  [
    { ...film, posterUrl: 'p', backdropUrl: 'b' },
    'card',
    '/details/movie:603?provider=tmdb',
    new DetailsRouteHint('card', 'p', 'b'),
  ],
])('%o with the tag %s opens at %s', (title, heroTag, location, extra) => {
  const { router, home } = openTestHome();
  openRemoteTitleDetails(home, title, heroTag);
  openRemoteTitleDetails(home, title, heroTag);
  expect(router.state).toMatchObject({ location, extra });
  // One pop must lead back to where nothing is left to pop; a page opened twice would leave
  // another.
  expect(router.pop() && router.canPop()).toBe(false);
});
