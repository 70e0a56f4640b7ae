import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { playbackProgressRecorderProvider } from '../../../account/watching/playback_progress_recorder.ts';
import { ownMovieDetailsProvider } from '../../../catalog/own_titles/own_title_details.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { createStreamsWorld, type StreamsWorld } from '../../../catalog/testing/streams_world.ts';
import { snapshotOfItem } from '../../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import { asyncProvider, override } from '../../../platform/providers/providers.ts';
import { playbackProgressRepositoryProvider } from '../../../watch_state/playback_progress_repository.ts';
import { toggleFavorite } from '../../../watch_state/toggle_favorite.ts';
import { openTitleDetails, openTitleInfo } from '../../titles/open_title_details.ts';
import { openTestHome } from '../../titles/testing/open_test_home.ts';
import { favoriteKeyOf } from '../../titles/use_toggle_favorite.ts';
import { resumeContinueEntry } from './resume_continue_entry.ts';

const FIRST = 'http://one.test/movie/anna/first';
const FILMS = ['Dune (1984)', 'FR - Dune (2021)', 'EN - Dune (2021)', 'Holiday in Lorn'];
const MINUTE = 60_000;

let world: StreamsWorld;
beforeEach(async () => {
  const session = override(
    signedInSessionProvider,
    asyncProvider(() => sessionOf('anna')),
  );
  world = await createStreamsWorld([session]);
  world.providers.read(selectedProfileIdProvider.notifier).select('kids');
});
afterEach(async () => {
  await world.end();
});

const list = (account: string, films = FILMS) =>
  world.addTitles('list', films, (place) => `${account}/${place}.mkv`);

/** As a row shows a film of the playlist. */
const itemOf = (account: string, place: number): TmdbListItem => ({
  key: `local:list_${account}/${place}.mkv`,
  title: FILMS[place]!.replace(/^.. - | \(.*/g, ''),
  overview: '',
  provider: 'local',
  mediaType: 'movie',
  genreIds: [],
});

/** Where a press leads. */
async function press(action: (home: ReturnType<typeof openTestHome>['home']) => unknown) {
  const { router, home } = openTestHome();
  await action(home);
  await vi.waitFor(() => expect(router.state.path).not.toBe('/home'));
  return { request: PlaybackRequest.of(router.state.extra), id: router.state.pathParameters['id'] };
}

const open = async (title: TmdbListItem) =>
  (await press((home) => openTitleDetails(world.providers, home, title))).request!;

function watch(request: PlaybackRequest, position: number): Promise<void> {
  const told = { position, duration: 100 * MINUTE, completed: false, rewound: false };
  return world.providers.read(playbackProgressRecorderProvider).record(request, told);
}

const watched = () => world.providers.read(playbackProgressRepositoryProvider).listInProgress();

/** What Resume plays of each film, by what was watched of it. */
async function resumeAll() {
  const resumed = new Map<number, string | undefined>();
  for (const progress of await watched()) {
    const { identity, snapshot: shown, positionMs } = progress;
    const entry = { contentId: identity.contentId, shown, progress };
    const { request } = await press((home) => resumeContinueEntry(world.providers, home, entry));
    resumed.set(positionMs / MINUTE, request?.url.toString());
  }
  return resumed;
}

test.each([
  ['password', 'http://one.test/movie/anna/second'],
  ['domain', 'http://two.test/movie/anna/first'],
  ['password and domain', 'http://two.test/movie/anna/second'],
])("a playlist's films go on with another %s, and with the former again", async (_, account) => {
  await list(FIRST);
  const places = [...FILMS.keys()];
  for (const place of places) await watch(await open(itemOf(FIRST, place)), (place + 10) * MINUTE);
  for (const present of [account, FIRST]) {
    await list(present);
    const addresses = places.map((place) => [place + 10, `${present}/${place}.mkv`] as const);
    expect(await resumeAll()).toEqual(new Map(addresses));
    for (const place of places) {
      const request = await open(itemOf(present, place));
      const minutes = (request.resumePosition ?? 0) / MINUTE;
      expect([minutes, request.url.toString()]).toEqual(addresses[place]);
      await watch(request, minutes * MINUTE);
    }
  }
  // Nothing is kept twice, nor under a newer password.
  const ids = (await watched()).map(({ identity }) => identity.contentId);
  expect(ids.toSorted()).toEqual(places.map((place) => itemOf(FIRST, place).key));
});

test.each([
  ['opens its page where another provider has only its remake', 'Dune (1984)', undefined],
  ['goes on as another provider has it', 'Dune (2021) 4K', 'http://two.test/movie/bob/new/2.mkv'],
])('a film %s', async (_, title, address) => {
  await list(FIRST);
  await watch(await open(itemOf(FIRST, 1)), 10 * MINUTE);
  await list('http://two.test/movie/bob/new', ['Heat (1995)', 'Alien (1979)', title]);
  expect(await resumeAll()).toEqual(new Map([[10, address]]));
});

test('a film with another address plays from the favourites, and its page has its star', async () => {
  const account = 'http://two.test/movie/anna/second';
  await list(FIRST);
  const starred = itemOf(FIRST, 3);
  await toggleFavorite(world.providers, favoriteKeyOf(starred), snapshotOfItem(starred));
  await list(account);
  expect((await open(starred)).url.toString()).toBe(`${account}/3.mkv`);
  const { id } = await press((home) => openTitleInfo(world.providers, home, itemOf(account, 3)));
  expect(id).toBe(starred.key);
  const details = world.providers.read(ownMovieDetailsProvider(starred.key).future);
  expect(await details).toMatchObject({ title: starred.title });
});
