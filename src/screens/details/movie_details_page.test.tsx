/*
 * Renders the film page in a browser with its providers overridden, and checks how progress and
 * favorites kept under a source's identity are joined to those of the film itself. `show` sets up
 * one film that has both, with switches for the film's own records and for how surely the stream
 * matches, and returns the mocks that the buttons should reach. The last test builds its own
 * overrides, since it is about loading the details.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { continueWatchingProvider } from '../../account/watching/continue_watching.ts';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import { movieCandidatesProvider } from '../../catalog/discovery/movie_candidates.ts';
import { ownMovieDetailsProvider } from '../../catalog/own_titles/own_title_details.ts';
import { shownMovieProvider } from '../../catalog/own_titles/shown_title.ts';
import { lastChosenStreamProvider } from '../../catalog/ranking/chosen_stream.ts';
import { candidateRankingProvider } from '../../catalog/ranking/rank_stream_candidates.ts';
import { titleDetailsProvider, titleLogoProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbMovieDetails } from '../../catalog/tmdb/tmdb_titles.ts';
import { hasBackendProvider } from '../../core/backend/backend_url.ts';
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { onPage } from '../../orvy_design/testing/on_page.tsx';
import {
  AsyncValue,
  asyncProvider,
  overrideFamily,
  overrideValue,
  provider,
} from '../../platform/providers/providers.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import {
  type PlaybackLauncher,
  playbackLauncherProvider,
} from '../../player/launch/playback_launcher.tsx';
import {
  type ClearTitleProgress,
  clearTitleProgressProvider,
} from '../../watch_state/change_progress.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import { type FavoritesStore, favoritesStoreProvider } from '../../watch_state/favorites_store.ts';
import { favoriteOf, progressOf } from '../../watch_state/testing/records.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { MovieDetailsPage } from './movie_details_page.tsx';

const { render } = testRoot();

const details: TmdbMovieDetails = {
  title: 'Angels & Demons',
  overview: '',
  genres: [],
  genreIds: [],
  cast: [],
  hasExternalIds: false,
};
const illuminati = { provider: 'local', mediaType: 'movie', contentId: 'local:illuminati' };
/**
 * Differs from the stream id of its test case in one folder of the address, while the file name is
 * the same.
 */
const withPassword = { ...illuminati, contentId: 'local:s1_http://films.test/old/7.mkv' };

/**
 * By default the film has no place and no star of its own, just those kept with the source.
 */
function show({
  isSure = true,
  positionMs = 0,
  isStarred = false,
  identity = illuminati,
  streamId = 'illuminati',
}) {
  // The mocks for clearing and toggling resolve at once, so whatever awaits them can go on.
  const clear = vi.fn<ClearTitleProgress['call']>(async () => undefined);
  const launchMoviePlayback = vi.fn<PlaybackLauncher['launchMoviePlayback']>();
  const toggle = vi.fn<FavoritesStore['toggle']>(async () => undefined);
  // Ties the film to its source: the kept records carry the source's identity, and this candidate
  // is what relates that to the film. Its confidence of 1 or 0.8 is all that `isSure` changes.
  const stream = candidateOf(streamId, {
    title: 'Angels & Demons (2009)',
    matchKind: 'titleFallback',
    confidence: isSure ? 1 : 0.8,
  });
  // The search is over, with its one source read, so no test has to wait for streams.
  const streams = {
    candidates: [stream],
    totalSources: 1,
    searchedSources: 1,
    pendingSourceIds: [],
    unreadSourceIds: [],
    complete: true,
  };
  const snapshot = { title: details.title, provider: 'local', mediaType: 'movie' };
  // The place at the source, one minute in. It is there in each test that uses `show`, so 60_000
  // in an expectation means that this record was used.
  const kept = progressOf('', { identity, snapshot, positionMs: 60_000 });
  // An empty list, not `undefined`: the page takes a place from elsewhere only once it knows that
  // the film has none of its own.
  const own = positionMs > 0 ? [progressOf('movie:13448', { positionMs })] : [];
  // The source's star comes first here, while the removal test expects the film's own to be
  // toggled first, so that order is not simply the order of the records.
  const stars = [
    favoriteOf('', { ...identity, snapshot }),
    ...(isStarred ? [favoriteOf('movie:13448')] : []),
  ];
  // Holds the one method that the tests look at; the cast lets it pass for the whole launcher.
  const launcher = { launchMoviePlayback } as unknown as PlaybackLauncher;
  // The family overrides ignore their key, so the page gets the same answer whichever title it
  // asks about.
  const overrides = [
    overrideValue(appSurfaceProvider, 'mobile'),
    overrideValue(hasBackendProvider, AsyncValue.data(true)),
    overrideValue(isSignedInProvider, true),
    overrideValue(candidateRankingProvider, { rules: [], locale: 'en', priorities: new Map() }),
    overrideValue(continueWatchingProvider, AsyncValue.data([kept])),
    overrideValue(favoriteRecordsProvider, AsyncValue.data(stars)),
    overrideValue(favoritesStoreProvider, { toggle } as unknown as FavoritesStore),
    overrideValue(clearTitleProgressProvider, { call: clear } as unknown as ClearTitleProgress),
    overrideValue(playbackLauncherProvider.notifier, launcher),
    overrideFamily(shownMovieProvider, () => provider(() => ({ status: 'ready', details }))),
    overrideFamily(titleDetailsProvider, () => asyncProvider(() => details)),
    overrideFamily(titleLogoProvider, () => asyncProvider(() => undefined)),
    overrideFamily(movieCandidatesProvider, () => asyncProvider(() => streams)),
    overrideFamily(lastChosenStreamProvider, () => asyncProvider(() => ({}))),
    overrideFamily(titleProgressEntriesProvider, () => asyncProvider(() => own)),
  ];
  const view = <MovieDetailsPage id="movie:13448" provider="tmdb" hint={undefined} />;
  render(onPage(view, { surface: 'mobile', overrides }));
  return { launchMoviePlayback, toggle, clear };
}

// The second case keeps the records under one address and finds the stream under another, and
// expects the same outcome.
test.each([
  ['', illuminati, 'illuminati'],
  [', at another address', withPassword, 's1_http://films.test/new/7.mkv'],
])(
  'a film shows the place and the star that were kept while only a source was known to have it%s',
  async (_, identity, streamId) => {
    const { launchMoviePlayback, toggle } = show({ identity, streamId });
    await userEvent.click(page.getByRole('button', { name: 'Resume' }));
    // Playback is started for the film's own id, and the place from the source travels beside it.
    expect(launchMoviePlayback.mock.lastCall?.[1]).toMatchObject({
      contentId: 'movie:13448',
      placeElsewhere: 60_000,
    });
    await userEvent.click(page.getByRole('button', { name: 'Remove favorite' }));
    // The star was kept under the source's identity, so that is the one to toggle; the film's own
    // has none.
    expect(toggle).toHaveBeenCalledWith(expect.objectContaining(identity));
  },
);

test("a film's own place goes before one that was kept with a source", async () => {
  // Now both places exist: 30_000 for the film and 60_000 for the source.
  const { launchMoviePlayback } = show({ positionMs: 30_000 });
  await userEvent.click(page.getByRole('button', { name: 'Resume' }));
  expect(launchMoviePlayback.mock.lastCall?.[1].placeElsewhere).toBeUndefined();
});

test('a film that is removed from the favorites or forgotten is so at once, also as its source has it', async () => {
  const { toggle, clear } = show({ positionMs: 30_000, isStarred: true });
  // Makes sure that the progress has arrived before the clicks, as the menu entry for clearing it
  // depends on that.
  await expect.element(page.getByRole('button', { name: 'Resume' })).toBeVisible();
  await userEvent.click(page.getByRole('button', { name: 'Remove favorite' }));
  // Both stars have to go, or the one left over would still mark the film as a favorite.
  expect(toggle.mock.calls.map(([{ contentId }]) => contentId)).toEqual([
    'movie:13448',
    'local:illuminati',
  ]);
  await userEvent.click(page.getByRole('button', { name: 'More options' }));
  await userEvent.click(page.getByText('Clear progress'));
  await userEvent.click(page.getByRole('button', { name: 'Clear' }));
  // Clearing goes the other way round, with the film's own last. Were that cleared first, the page
  // would find no own place and show the one from the source for a moment.
  await vi.waitFor(() =>
    expect(clear.mock.calls.map(([{ contentId }]) => contentId)).toEqual([
      'local:illuminati',
      'movie:13448',
    ]),
  );
});

test('what may be another film tells nothing of this one', async () => {
  // The source's place and star are there as in the other tests, but 0.8 is not sure enough to
  // take them for this film's.
  show({ isSure: false });
  await expect.element(page.getByRole('button', { name: 'Add to favorites' })).toBeVisible();
  // Looks just once, which is enough because the line above has waited for the page to be drawn.
  expect(page.getByRole('button', { name: 'Resume' }).elements()).toEqual([]);
});

test('at "Retry" a film that only an addon knows is there once the addon answers', async () => {
  // Returns `undefined` until told otherwise: the addon does not know the film yet.
  const ask = vi.fn<() => TmdbMovieDetails | undefined>();
  // `shownMovieProvider` is not overridden here, so its real way of combining the two answers is
  // what runs. The first one rejects each time, which leaves the addon as the only way to the
  // details.
  const overrides = [
    overrideValue(appSurfaceProvider, 'mobile'),
    overrideFamily(titleDetailsProvider, () =>
      asyncProvider(() => Promise.reject(new Error('Unknown'))),
    ),
    overrideFamily(ownMovieDetailsProvider, () => asyncProvider(ask)),
  ];
  const view = <MovieDetailsPage id="tt1" provider="stremio_catalog" hint={undefined} />;
  render(onPage(view, { surface: 'mobile', overrides }));
  const retry = page.getByRole('button', { name: 'Retry' });
  await expect.element(retry).toBeVisible();
  // Has to come before the click, since the retry asks again right away.
  ask.mockReturnValue(details);
  await userEvent.click(retry);
  await expect.element(page.getByText(details.title).first()).toBeVisible();
});
