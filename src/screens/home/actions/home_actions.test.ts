import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { films, saltRoad } from '../../../../test/world/titles.ts';
import { awaitCompleteCandidates } from '../../../catalog/discovery/await_complete_candidates.ts';
import { movieCandidatesProvider } from '../../../catalog/discovery/movie_candidates.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import { createStreamsWorld, type StreamsWorld } from '../../../catalog/testing/streams_world.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { nextTurn } from '../../../platform/frames/next_turn.ts';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import {
  addonCatalogsProvider,
  stremioHomeCatalogsProvider,
} from '../../../sources/stremio/catalog/home_catalogs.ts';
import { progressOf } from '../../../watch_state/testing/records.ts';
import { openTitleDetails } from '../../titles/open_title_details.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { openTestHome } from '../../titles/testing/open_test_home.ts';
import { localSourceRowsProvider } from '../data/local_source_rows.ts';
import { openHomeItemOrPlay } from './play_home_title.ts';
import { reloadHome } from './refresh_home.ts';
import { resumeContinueEntry } from './resume_continue_entry.ts';

const [lamp, harbour] = films.map(({ number, title }): TmdbListItem => ({
  key: `movie:${number}`,
  title,
  overview: '',
  provider: 'tmdb',
  mediaType: 'movie',
  genreIds: [],
})) as [TmdbListItem, TmdbListItem];

const lampStreams = movieCandidatesProvider({ contentId: lamp.key, title: lamp.title });

let world: StreamsWorld;
let router: Router;
let home: MountedPage;

beforeEach(async () => {
  world = await createStreamsWorld();
  ({ router, home } = openTestHome());
});
afterEach(async () => {
  await world.end();
});

const press = (title: TmdbListItem) => openHomeItemOrPlay(world.providers, home, title);
const open = (title: TmdbListItem) => openTitleDetails(world.providers, home, title);
const busy = () => world.providers.read(homeResolvingItemProvider);
const becomes = (path: string) => vi.waitFor(() => expect(router.state.path).toBe(path), 8000);
const played = () => PlaybackRequest.of(router.state.extra)?.title;

test('a film plays at one press, and a second one opens no second player', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point (2021)']);
  press(lamp);
  press(lamp);
  expect(busy()).toBe(lamp.key);
  await becomes('/player');
  expect([played(), busy()]).toEqual([lamp.title, undefined]);
  router.pop();
  expect(router.state.path).toBe('/home');
});

test('a film from home has the streams of its other sources to go on with', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point (2021)']);
  await world.addTitles('s2', ['The Lamp at Grey Point (2021)']);
  press(lamp);
  await becomes('/player');
  const playing = PlaybackRequest.of(router.state.extra)?.sourceId;
  const others = world.providers.read(streamCandidatesProvider).map(({ sourceId }) => sourceId);
  expect(new Set([playing, ...others])).toEqual(new Set(['s1', 's2']));
});

test('nothing starts over a title that was opened meanwhile, nor after its page was left', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point (2021)']);
  await world.addAddon('s2');
  const answer = world.addons.server.disturb(/stream/, { delayMs: 600 });
  press(lamp);
  await vi.waitFor(() => expect(world.addons.server.requests.length).toBeGreaterThan(0));
  open(harbour);
  expect([router.state.path, busy()]).toEqual([`/details/${harbour.key}`, undefined]);
  router.pop();
  answer();
  await awaitCompleteCandidates(world.providers, lampStreams, 8000);
  await nextTurn();
  expect(router.state.path).toBe('/home');
});

test('of two films the one that was pressed last plays', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point (2021)', 'The Long Harbour (2019)']);
  press(lamp);
  press(harbour);
  await becomes('/player');
  expect(played()).toBe(harbour.title);
});

test('a film does not wait for the one before, which still asks the account', async () => {
  const resolving = world.providers.read(homeResolvingItemProvider.notifier);
  const started: string[] = [];
  void resolving.resolve(home, lamp.key, async () => () => {
    started.push(lamp.title);
    return new Promise(() => undefined);
  });
  await vi.waitFor(() => expect(started).toHaveLength(1));
  await resolving.resolve(home, harbour.key, async () => () => void started.push(harbour.title));
  expect(started).toEqual([lamp.title, harbour.title]);
});

test.each(['Something Else', 'The Lamp at Grey Point Murders'])(
  'a film opens its page where a source has only %j',
  async (title) => {
    await world.addTitles('s1', [title]);
    press(lamp);
    await becomes(`/details/${lamp.key}`);
  },
);

test('what only a playlist has plays at one press, and leads nobody to its address', async () => {
  await world.addTitles('s1', ['Holiday in Lorn']);
  const [row] = await world.providers.read(localSourceRowsProvider.future);
  open(row!.items[0]!);
  await becomes('/player');
  expect(played()).toBe('Holiday in Lorn');
  expect(world.filmDatabase.requests).toEqual([]);
});

test('a title of an addon opens the page that the film database has for it', async () => {
  open({ ...lamp, key: films[0]!.imdbId, provider: 'stremio_catalog' });
  await becomes(`/details/${lamp.key}`);
});

test('a silent addon is asked again with the home, and what it answered once stays', async () => {
  await world.addAddon('s1');
  const { server } = world.addons;
  const rows = () => world.providers.read(stremioHomeCatalogsProvider).value?.length;
  server.disturb(/manifest/, { answer: { status: 503 }, times: 1 });
  world.providers.listen(stremioHomeCatalogsProvider, () => undefined);
  await vi.waitFor(() => expect([server.requests.length, rows()]).toEqual([1, 0]));
  reloadHome(world.providers);
  await vi.waitFor(() => expect(rows()).toBe(2));

  // An answer is good for half a minute.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 31_000 });
  onTestFinished(() => void vi.useRealTimers());
  server.disturb(/manifest/, { answer: { status: 503 } });
  reloadHome(world.providers);
  await vi.waitFor(() => expect(server.requests.length).toBe(3));
  await world.providers.read(addonCatalogsProvider(world.addons.url).future);
  expect(rows()).toBe(2);
});

test.each([false, true])(
  'what is gone on with is the very film that was begun, not its remake; nobody waits for a year that is known: %s',
  async (isKnown) => {
    const titleYear = String(films[0]!.year);
    await world.addTitles('s1', [`${lamp.title} (1958) 4K`, `${lamp.title} (${titleYear})`]);
    const version = { language: '', isSubtitled: false, sourceId: 's1', label: '', keptAt: 1 };
    const lastVersion = isKnown ? { ...version, titleYear } : undefined;
    if (isKnown) world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    const shown = { title: lamp.title, provider: 'tmdb', mediaType: 'movie' };
    const progress = progressOf(lamp.key, { snapshot: shown, lastVersion });
    await resumeContinueEntry(world.providers, home, { contentId: lamp.key, shown, progress });
    expect(PlaybackRequest.of(router.state.extra)?.url.toString()).toMatch(/1\.mkv$/);
  },
);

test('of two films that have one name in Spanish the one goes on that was begun, though it is there in French without a year', async () => {
  const { title, frenchTitle: other, year } = films[0]!;
  await world.providers
    .read(appSettingsProvider.notifier)
    .save({ preferredAudioLanguageCode: 'es' });
  await world.addTitles('s1', [
    `FR - ${title}`,
    `ES - ${other} (1958) 4K`,
    `ES - ${other} (${year})`,
  ]);
  const shown = { title, provider: 'tmdb', mediaType: 'movie' };
  const progress = progressOf(lamp.key, { snapshot: shown });
  await resumeContinueEntry(world.providers, home, { contentId: lamp.key, shown, progress });
  expect(PlaybackRequest.of(router.state.extra)?.url.toString()).toMatch(/2\.mkv$/);
});

test.each([
  ['plays at once, though the film database is silent, where no source tells a year', '', true],
  ['opens its page where only a remake is there', ' (1958)', false],
])('a film of another device %s', async (_what, year, isSilent) => {
  await world.addTitles('s1', [`${lamp.title}${year}`, 'The Long Harbour (2019)']);
  if (isSilent) world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  const shown = { title: lamp.title, provider: 'tmdb', mediaType: 'movie' };
  const progress = progressOf(lamp.key, { snapshot: shown });
  void resumeContinueEntry(world.providers, home, { contentId: lamp.key, shown, progress });
  await becomes(isSilent ? '/player' : `/details/${lamp.key}`);
});

test('an episode goes on; when its source is gone the page of its season opens', async () => {
  const identity = {
    provider: 'tmdb',
    mediaType: 'episode',
    contentId: `tv:${saltRoad.number}`,
    seasonNumber: 1,
    episodeNumber: 1,
  };
  const shown = { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' };
  const progress = progressOf('', { identity, snapshot: shown, lastSourceId: 's9' });
  const entry = { contentId: identity.contentId, shown, progress };
  await world.addTitles('s1', ['Something Else']);
  await resumeContinueEntry(world.providers, home, entry);
  expect(router.state.location).toBe(
    `/series/tv:${saltRoad.number}?provider=tmdb&season=1&episode=1`,
  );
  router.pop();
  await world.addTitles('s2', ['Salt Road S01E01']);
  await resumeContinueEntry(world.providers, home, entry);
  expect(router.state.path).toBe('/player');
});
