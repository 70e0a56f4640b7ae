/*
 * Runs the search for the streams of films and episodes against a made-up world of panels,
 * playlists, addons and a film database, and checks what is found, in which order, what may play
 * unasked and how often servers are asked. A test fills the world with sources, then either awaits
 * one search through awaitCompleteCandidates or opens a provider and follows the states it
 * publishes. Waits of the app end when a test lets the world's time pass. Servers are disturbed to
 * fail, hang up or answer late, and the function that disturb returns ends that.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import { buildSettings } from '../../core/environment/build_settings.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { Address } from '../../platform/address/address.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { isSure } from '../candidates/match_rank.ts';
import { shownSeriesProvider } from '../own_titles/shown_title.ts';
import { currentPlaybackProvider } from '../playback/current_playback.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { presentStreamProvider } from '../playback/present_stream.ts';
import { failedStreamsProvider } from '../ranking/failed_streams.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../ranking/rank_stream_candidates.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { awaitCompleteCandidates } from './await_complete_candidates.ts';
import { episodeCandidatesProvider } from './episode_candidates.ts';
import { type MovieStreamsQuery, movieCandidatesProvider } from './movie_candidates.ts';
import type { TitleStreamCandidates } from './title_stream_candidates.ts';

const [lamp] = films;
const lampCandidates = movieCandidatesProvider({
  contentId: `movie:${lamp!.number}`,
  title: lamp!.title,
});
const firstEpisode = episodeCandidatesProvider({
  seriesContentId: `tv:${saltRoad.number}`,
  seriesTitle: saltRoad.title,
  seasonNumber: 1,
  episodeNumber: 1,
  episodeTitle: '',
});

/**
 * Made anew before each test, because tests count requests and published states from zero.
 */
let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld();
});
afterEach(() => world.end());

/**
 * Returns once the panel has been read, so that a search begun after it finds the panel's titles
 * in the index.
 */
async function addPanel(id: string): Promise<void> {
  await world.addPanel(id);
  await world.coordinator.syncNow(id);
}

/**
 * Comes back after 8 seconds at the latest, with undefined if nothing was published by then. A
 * finished search is kept for a while, so a test that wants a new one for the same query has to
 * invalidate it, change the sources or let time pass.
 */
const whole = (candidates: typeof lampCandidates) =>
  awaitCompleteCandidates(world.providers, candidates, 8_000);

/** As the title's page offers them. */
const streamsOf = (found: TitleStreamCandidates | undefined) =>
  rankStreamCandidates(found?.candidates ?? [], world.providers.read(candidateRankingProvider))
    .candidates;

const searchIndex = () => world.providers.read(searchIndexRepositoryProvider);

/** Lets fake time pass until all that is waited for has come or been given up. */
async function becomesComplete(
  shown: () => readonly TitleStreamCandidates[],
): Promise<TitleStreamCandidates | undefined> {
  // waitFor merely tries again; it is the pass inside it that moves the app's timers, by one
  // second with each try.
  await vi.waitFor(async () => {
    await world.time.pass(1_000);
    expect(shown().at(-1)?.complete).toBe(true);
  });
  return shown().at(-1);
}

/**
 * Counts from the start of the test, so callers compare with an earlier count or expect a running
 * total.
 */
const timesAsked = (action: string) =>
  world.server.requests.filter(({ query }) => query.get('action') === action).length;

test('an episode of a panel is found with those that follow, and the panel is asked for them once', async () => {
  await addPanel('s1');
  const [first, ...others] = streamsOf(await whole(firstEpisode));
  expect(others).toEqual([]);
  expect(String(first?.url)).toBe(`${world.server.origin}/series/anna/lamp/902.mkv`);
  expect(first?.episodes.map(({ episodeNumber }) => episodeNumber)).toEqual([2]);
  expect(first).toMatchObject({ matchKind: 'tmdbExact', headers: { 'User-Agent': /./ } });
  // This throws away the search but not the list of episodes that the panel gave, which is why the
  // count below stays at one.
  world.providers.invalidate(firstEpisode);
  expect(streamsOf(await whole(firstEpisode))).toHaveLength(1);
  expect(timesAsked('get_series_info')).toBe(1);
});

test('a new episode is found while the app stays on, and a panel that lacks it is asked once an hour', async () => {
  const list = (count: number) => {
    const episodes = Array.from({ length: count }, (_, index) => ({
      id: 902 + index,
      episode_num: index + 1,
    }));
    world.panel.lists['get_series_info'] = { episodes: { 1: episodes } };
  };
  await addPanel('s1');
  const key = { seriesContentId: `tv:${saltRoad.number}`, seriesTitle: saltRoad.title };
  const look = async (episodeNumber: number) => {
    const number = { seasonNumber: 1, episodeNumber, episodeTitle: '' };
    const episode = episodeCandidatesProvider({ ...key, ...number });
    world.providers.invalidate(episode);
    return [streamsOf(await whole(episode)).length, timesAsked('get_series_info')];
  };
  // A refused login is no list of episodes, so the look right after it asks again. The list of two
  // that comes then is kept, and answers the second look for episode 3 without a request, although
  // it lacks that episode.
  world.panel.lists['get_series_info'] = { user_info: { auth: 0 } };
  await look(3);
  const refused = timesAsked('get_series_info');
  list(2);
  expect([await look(3), await look(3)]).toEqual([
    [0, refused + 1],
    [0, refused + 1],
  ]);
  // An hour later episode 2 still comes from the kept list, with no request. Episode 3 is missing
  // there, so the panel is asked once more, and that answer serves the second look for it too.
  await world.time.pass(60 * 60_000);
  expect([await look(2), await look(3), await look(3)]).toEqual([
    [1, refused + 1],
    [0, refused + 2],
    [0, refused + 2],
  ]);

  list(3);
  // A failure is remembered for minutes and takes nothing away: right after it episode 3 isn't
  // asked for again and episode 2 is still found in the older list. Five minutes later one more
  // request finds episode 3.
  const hangUp = world.server.disturb('/player_api.php', { answer: { status: 500 } });
  await world.time.pass(60 * 60_000);
  // The count is taken after the failing look, so the test doesn't depend on how often a failing
  // request is tried.
  const [, failed = 0] = await look(3);
  expect([await look(3), await look(2)]).toEqual([
    [0, failed],
    [1, failed],
  ]);
  hangUp();
  await world.time.pass(5 * 60_000);
  expect(await look(3)).toEqual([1, failed + 1]);
});

test('of series with one name that of the wanted year plays', async () => {
  const namesake = { id: 9, media_type: 'tv', name: 'Twins', first_air_date: '1988-11-18' };
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results: [namesake] }) });
  await world.addTitles('s1', [
    'Twins (1988) S01E01',
    'Twins (2019) S01E01',
    'Twins S01E01',
    // That of the episode.
    'Twins S01E02 (2021)',
  ]);
  const playing = async (seriesYear: string, episodeNumber: number) => {
    const twins = { seriesContentId: 'tv:1', seriesTitle: 'Twins', seasonNumber: 1 };
    const episode = { ...twins, seriesYear, episodeNumber, episodeTitle: '' };
    const streams = streamsOf(await whole(episodeCandidatesProvider(episode)));
    return streams.filter(isSure).map(({ label }) => label);
  };
  // For 2019 the name with that year and the one without a year are both sure, and 1988 is left
  // out. A year behind the episode's number doesn't speak against the series, so 2021 is no
  // obstacle. For 2005 neither dated name fits, and then the undated one isn't sure either.
  expect(await playing('2019', 1)).toEqual(['Twins (2019) S01E01', 'Twins S01E01']);
  expect(await playing('2019', 2)).toEqual(['Twins S01E02 (2021)']);
  expect(await playing('2005', 1)).toEqual([]);
});

test('what two series of one name are called in another language plays for neither unasked', async () => {
  const other = { id: 9, media_type: 'tv', name: 'Dynasty', first_air_date: '2017-10-11' };
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results: [other] }) });
  const names = { results: [{ iso_3166_1: 'DE', title: 'Der Denver-Clan' }] };
  // The pattern matches whatever number stands before it in the path, so the series of 1981 and
  // that of 2017 both get this German name. The name alone can't tell which is meant, and the
  // other entry has the wrong year: both are offered, neither is sure.
  world.filmDatabase.disturb(/alternative_titles$/, { answer: jsonAnswer(names) });
  await world.addTitles('s1', ['Dynasty (2017) S01E01', 'Der Denver-Clan S01E01']);
  const series = { seriesContentId: 'tv:1', seriesTitle: 'Dynasty', seriesYear: '1981' };
  const number = { seasonNumber: 1, episodeNumber: 1, episodeTitle: '' };
  const streams = streamsOf(await whole(episodeCandidatesProvider({ ...series, ...number })));
  expect(streams.map(isSure)).toEqual([false, false]);
});

test('a film from a year beside plays, unless another one of its name came out then', async () => {
  await world.addTitles('s1', ['Drishyam 2 (2022)']);
  const isPlaying = async (contentId: string) => {
    const film = movieCandidatesProvider({ contentId, title: 'Drishyam 2', year: '2021' });
    return streamsOf(await whole(film)).map(isSure);
  };
  expect(await isPlaying('movie:1')).toEqual([true]);
  // With 2021 wanted and 2022 in the playlist, one year of difference was still sure above. Now a
  // film of the same name is known from 2022, so the entry may be that one. The query below has
  // another contentId, which makes it a search of its own instead of the kept one.
  const other = { id: 9, media_type: 'movie', title: 'Drishyam 2', release_date: '2022-11-18' };
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results: [other] }) });
  expect(await isPlaying('movie:2')).toEqual([false]);
});

test('the episodes that follow in a playlist are in the same language, or tell that they are not', async () => {
  const numbers = ['S01E01', 'S01E02', 'S01E03'];
  // The list holds English and French of each episode in turn, so French is at the odd places:
  // titles[3] is S01E02 and titles[5] is S01E03. Episode 4 is there in English alone, hence
  // isOtherVersion is true for it.
  const titles = numbers.flatMap((number) =>
    ['EN', 'FR'].map((tag) => `${tag} - Salt Road ${number}`),
  );
  await world.addTitles('s1', [...titles, 'EN - Salt Road S01E04']);
  const streams = streamsOf(await whole(firstEpisode));
  const french = streams.find(({ label }) => label.startsWith('FR'));
  expect(french?.episodes.map(({ title, isOtherVersion }) => [title, isOtherVersion])).toEqual([
    [titles[3], false],
    [titles[5], false],
    ['EN - Salt Road S01E04', true],
  ]);
});

test('the best picture of a playlist comes first, wherever its titles tell the size', async () => {
  // Written from best to worst and added in reverse, so the expected order can't come from the
  // playlist. The name that tells no size comes last, behind 480p.
  const best = ['Heat HDR 4K', 'Heat BluRay 1080p', 'Heat FHD', 'Heat 480p', 'Heat BluRay'];
  await world.addTitles('s1', best.toReversed());
  const film = movieCandidatesProvider({ contentId: 'movie:2', title: 'Heat' });
  expect(streamsOf(await whole(film)).map(({ label }) => label)).toEqual(best);
});

test('a film that the index has waits for no film database', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point (2021)']);
  // An answer takes a minute, far longer than whole waits, so the match has to come from the title
  // in the index alone.
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  expect(streamsOf(await whole(lampCandidates))).toMatchObject([{ matchKind: 'titleFallback' }]);
});

test('a film is found under another title, and then by searches too', async () => {
  await world.addTitles('s1', ['La lampe de la pointe grise (2021)']);
  expect(streamsOf(await whole(lampCandidates))).toMatchObject([
    { matchKind: 'titleFallback', confidence: 1 },
  ]);
  await addPanel('s2');
  expect(streamsOf(await whole(lampCandidates))).toMatchObject([{ matchKind: 'tmdbExact' }]);
  // The panel's entry has an English title, yet French words find it: the search has added the
  // other name to the index. This may be written after the search has answered, so it is waited
  // for.
  await vi.waitFor(async () => {
    const found = await searchIndex().searchTitles('movie', ['pointe grise'], ['s2'], { limit: 9 });
    expect(found.map(({ title }) => title)).toEqual(['The Lamp at Grey Point (2021)']);
  });
});

test('a short title is not lost among the many that begin with it', async () => {
  // These 200 begin with the same two letters as the wanted title. A search by beginnings that
  // stops at some number could return them and leave out the one that is called just "Up".
  const others = Array.from({ length: 200 }, (_, index) => `Upside ${index} `);
  await world.addTitles('s1', [...others, 'Up (2009)']);
  const up = movieCandidatesProvider({ contentId: 'movie:14160', title: 'Up' });
  expect(streamsOf(await whole(up))[0]?.title).toBe('Up (2009)');
});

const classics = 'Jaws,Psycho,Vertigo,Gandhi,Memento,Ikiru,Amadeus,Casablanca,1917'.split(',');

test('a name in capitals before a title is found, and a tag that only its source has keeps no film from playing', async () => {
  // VIX stands before nine different films, so it counts as a tag of this source and Psycho and
  // 1917 may play. SAS stands before one film and nine episodes of a single series, which doesn't
  // make it a tag: Red Notice is found but not sure. AVATAR and IT are in capitals too, but belong
  // to their titles.
  await world.addTitles('s1', [
    ...classics.map((film) => `VIX - ${film}`),
    'Vix in Space (1999)',
    'AVATAR: The Way of Water (2022)',
    'IT: Chapter Two (2019)',
    'SAS - Red Notice',
    ...classics.map((_, number) => `SAS: Rogue Heroes S01E0${number + 1}`),
  ]);
  const find = async (title: string, year?: string) => {
    const film = movieCandidatesProvider({ contentId: 'movie:1', title, year });
    return streamsOf(await whole(film)).map((one) => [one.label, isSure(one)]);
  };
  expect(await find('Avatar: The Way of Water')).toEqual([
    ['AVATAR: The Way of Water (2022)', true],
  ]);
  expect(await find('It Chapter Two', '2019')).toEqual([['IT: Chapter Two (2019)', true]]);
  expect(await find('Psycho')).toEqual([['VIX - Psycho', true]]);
  expect(await find('1917', '2019')).toEqual([['VIX - 1917', true]]);
  expect(await find('Red Notice')).toEqual([['SAS - Red Notice', false]]);
});

test('a language behind a name belongs to it, unless its source writes that behind many', async () => {
  const isPlaying = async (title: string) => {
    const film = movieCandidatesProvider({ contentId: 'movie:1', title });
    return streamsOf(await whole(film)).some(isSure);
  };
  // Here the word stands behind two titles only, so "Psycho German" may be a film of that name and
  // isn't sure for Psycho. In s2 it stands behind nine and counts as a language. That holds for s2
  // alone: "The Good German" of s1 still doesn't play for "The Good".
  await world.addTitles('s1', ['The Good German', 'Psycho German']);
  expect(await isPlaying('The Good German')).toBe(true);
  expect(await isPlaying('Psycho')).toBe(false);
  await world.addTitles(
    's2',
    classics.map((film) => `${film} German`),
  );
  // Given without a query, this drops the searches of all films, among them the one for Psycho
  // that was answered before s2 came.
  world.providers.invalidate(movieCandidatesProvider);
  expect(await isPlaying('Psycho')).toBe(true);
  expect(await isPlaying('The Good')).toBe(false);
});

test('a search for a word finds titles, not all that a source has behind such a tag', async () => {
  const tagged = Array.from({ length: 200 }, (_, number) => `HOT - Film number ${number}`);
  await world.addTitles('s1', [...tagged, 'Some Like It Hot', 'IT - Quasi amici']);
  const find = async (text: string) => {
    const found = await searchIndex().searchTitles('movie', [text], ['s1'], { limit: 128 });
    return found.map(({ title }) => title);
  };
  // The 200 films behind the tag HOT could fill the limit of 128 by themselves, so the title with
  // the word in its own name must not have to compete with them.
  expect(await find('hot')).toContain('Some Like It Hot');
  // IT stands before just one title here, and still a search for that word doesn't bring it up.
  expect(await find('it')).toEqual(['Some Like It Hot']);
});

test('what is only called alike is offered at once, and plays only when nothing better turns up', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point Revisited 4K']);
  await world.addTitles('s2', ['La lampe de la pointe grise']);
  const shown = world.open(lampCandidates);
  await vi.waitFor(() => expect(shown().at(-1)?.complete).toBe(true));
  // Compares each published state, not just the last. The search begins with nothing, then offers
  // the similar name, and at last puts the French one first, which can be recognised once the film
  // database has told the other title.
  const labels = shown().map((found) => streamsOf(found).map(({ label }) => label));
  expect(labels).toEqual([
    [],
    ['The Lamp at Grey Point Revisited 4K'],
    ['La lampe de la pointe grise', 'The Lamp at Grey Point Revisited 4K'],
  ]);
});

test('what is called alike waits only so long for a better name from the film database, which counts late too', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point Revisited', 'La lampe de la pointe grise']);
  // The answer is held until it is called for below. Meanwhile the similar name is shown and the
  // search stays open; when its wait runs out it is complete with that one stream. The late answer
  // then still adds the right film, before the similar one.
  const answer = world.filmDatabase.hold(/alternative_titles$/);
  const shown = world.open(lampCandidates);
  await vi.waitFor(() => expect(streamsOf(shown().at(-1))).toHaveLength(1));
  expect(shown().at(-1)?.complete).toBe(false);
  expect(streamsOf(await becomesComplete(shown))).toHaveLength(1);
  answer();
  await vi.waitFor(() => expect(streamsOf(shown().at(-1)).map(isSure)).toEqual([true, false]));
});

test('a silent panel is asked once for all that it calls so, and delays nobody who has the episode', async () => {
  world.panel.lists['get_series'] = ['HD', 'FHD', '4K'].map((tag, number) => ({
    series_id: 901 + number,
    name: `Salt Road ${tag}`,
  }));
  await addPanel('panel');
  const hangUp = world.server.disturb('/player_api.php', { hangUp: true });
  expect(streamsOf(await whole(firstEpisode))).toEqual([]);
  // One request for each of the three entries that are called Salt Road, with no second try after
  // the connection was dropped.
  expect(timesAsked('get_series_info')).toBe(3);
  hangUp();

  await world.addTitles('list', ['Salt Road S01E01']);
  world.server.disturb('/player_api.php', { delayMs: 60_000 });
  const shown = world.open(firstEpisode);
  // Counted from the start of the test: three requests from before and three of the new search,
  // whose answers take a minute. So the panel is still pending here, and the search later
  // completes with the playlist's episode alone.
  await vi.waitFor(() => expect(timesAsked('get_series_info')).toBe(6));
  expect(shown().at(-1)?.pendingSourceIds).toEqual(['panel']);
  expect(streamsOf(await becomesComplete(shown))).toMatchObject([{ sourceId: 'list' }]);
});

test('a series is not mistaken for the film of the same number', async () => {
  // Films and series are numbered separately, so one number can mean two titles. This film has the
  // number of the series, and the query asks for that number with "tv:" before it: a match by the
  // bare number would find the wrong title.
  world.panel.lists['get_vod_streams'] = [
    { stream_id: 1, name: 'Some Film', tmdb: saltRoad.number },
  ];
  await addPanel('s1');
  const query = { contentId: `tv:${saltRoad.number}`, title: saltRoad.title };
  expect(streamsOf(await whole(movieCandidatesProvider(query)))).toEqual([]);
});

test('what only a source has is found by its title, and nobody outside hears of its address', async () => {
  await world.addTitles('s1', ['Holiday in Lorn']);
  const [entry] = await searchIndex().entriesForSources(['s1'], { limit: 1 });
  const query = { contentId: `local:${entry!.id}`, title: 'Holiday in Lorn' };
  expect(streamsOf(await whole(movieCandidatesProvider(query)))).toHaveLength(1);
  // The contentId holds the id of an index entry instead of a film database number, and the search
  // must be content with that: not one request may have gone out.
  expect(world.filmDatabase.requests).toEqual([]);
});

test('of films with the same name the one that was opened plays', async () => {
  await world.addTitles('s1', ['Dune (1984) 4K', 'Dune (2021)', 'Dune (2000)']);
  // Fetches the entry of 2021 to open it by its own id. That query gives no year, so only the id
  // tells which Dune is meant, and it has to win over the 4K one of 1984.
  const [film] = await searchIndex().searchTitles('movie', ['dune'], ['s1'], {
    clauses: ['release_year = 2021'],
    limit: 1,
  });
  const open = async (query: MovieStreamsQuery) => {
    const found = streamsOf(await whole(movieCandidatesProvider(query)));
    return found.map(({ label }) => label)[0];
  };
  expect(await open({ contentId: `local:${film!.id}`, title: 'Dune' })).toBe('Dune (2021)');
  expect(await open({ contentId: 'movie:438631', title: 'Dune', year: '2021' })).toBe(
    'Dune (2021)',
  );
  expect(await open({ contentId: 'movie:841', title: 'Dune', year: '1984' })).toBe(
    'Dune (1984) 4K',
  );
});

test('addons are asked once their id is known, also after it was lost', async () => {
  await world.addAddon('s1');
  // The id by which addons are asked comes from this path. Without it the search is still
  // complete, with nothing found and no request to the addon; once the path answers again, a new
  // search finds the stream.
  const stopFailing = world.filmDatabase.disturb(/external_ids$/, { answer: { status: 500 } });
  expect(await whole(lampCandidates)).toMatchObject({ candidates: [], complete: true });
  expect(world.addons.server.requests).toEqual([]);
  stopFailing();
  world.providers.invalidate(lampCandidates);
  expect(streamsOf(await whole(lampCandidates))).toMatchObject([
    { id: 'stremio:s1:0', qualityLabel: '1080p' },
  ]);
});

test('what was not found during an outage is looked for anew by who comes back to it', async () => {
  await world.addAddon('s1');
  const { server } = world.addons;
  const endOutage = server.disturb(/stream/, { answer: { status: 503 } });
  const look = async () => {
    const { length } = streamsOf(await whole(lampCandidates));
    return [length, server.requestsTo(/stream/).length];
  };
  const [found, asked = 0] = await look();
  // An empty result is kept as well, so the second look right after the first adds no request.
  expect([found, await look()]).toEqual([0, [0, asked]]);
  endOutage();
  // The timer that forgets the empty result starts when the search ends. It has to be set before
  // time moves on, or the five seconds would pass before it began to count.
  await vi.waitFor(() => expect(world.time.delaysMs).toContain(5_000));
  await world.time.pass(5_000);
  expect(await look()).toEqual([1, asked + 1]);
  // A result with a stream is kept for a minute instead. Another 50 seconds lie within that, so
  // the number of requests stays the same.
  await world.time.pass(50_000);
  expect(await look()).toEqual([1, asked + 1]);
});

test.each(['/tmdb/movie', 'the addon'])(
  'a page that was opened while %s was out of reach finds the film by itself later',
  async (what) => {
    await world.addAddon('s1');
    const { server } = world.addons;
    // Either outage leaves the page complete and empty: without the addon there is no stream, and
    // without the film database there is no id to ask the addon by.
    const endOutage =
      what === 'the addon'
        ? server.disturb(/stream/, { hangUp: true })
        : world.filmDatabase.disturb(/./, { hangUp: true });
    const shown = world.open(lampCandidates);
    await vi.waitFor(() =>
      expect(shown().at(-1)).toMatchObject({ candidates: [], complete: true }),
    );
    const before = shown().length;
    await world.time.pass(15_000);
    await vi.waitFor(() => expect(world.time.delaysMs).toContain(15_000));
    // Nobody sees that it is asked for in vain.
    expect(shown()).toHaveLength(before);
    endOutage();
    // Each try moves time on by 15 seconds until the page's own next attempt has come round;
    // nothing is invalidated or opened again here.
    await vi.waitFor(async () => {
      await world.time.pass(15_000);
      expect(streamsOf(shown().at(-1))).toHaveLength(1);
    });
  },
);

test('an addon that was silent is asked again soon while others must fetch the film first', async () => {
  // A stream with this name counts as one that must be fetched first, as the next test reads from
  // mustBeFetched. Having it must not keep the silent addon from being asked again.
  const late = { name: '[DB download]', url: 'http://films.test/lamp.mkv' };
  world.server.serve(/^\/torrents\/stream\//, jsonAnswer({ streams: [late] }));
  await world.addAddon('torrents', `${world.server.origin}/torrents`);
  await world.addAddon('web');
  const endOutage = world.addons.server.disturb(/stream/, { hangUp: true });
  expect(streamsOf(await whole(firstEpisode))).toHaveLength(1);
  const shown = world.open(lampCandidates);
  await vi.waitFor(() => expect(shown().at(-1)?.complete).toBe(true));
  endOutage();
  // The episode has no open page, so each whole is a new visit, and steps of five seconds are
  // enough for the silent addon to be asked again. The film's page stays open and asks by itself,
  // so the loop below moves on by 15 seconds at a time.
  await vi.waitFor(async () => {
    await world.time.pass(5_000);
    expect(streamsOf(await whole(firstEpisode))).toHaveLength(2);
  });
  await vi.waitFor(async () => {
    await world.time.pass(15_000);
    expect(streamsOf(shown().at(-1))).toHaveLength(2);
  });
});

test('what had to be fetched may be ready once the player is closed', async () => {
  // The server builds its answer from this variable at each request, so changing it later changes
  // what the next search is told.
  let name = '[DB download]';
  world.server.serve(/^\/torrents\/stream\//, () =>
    jsonAnswer({ streams: [{ name, url: 'http://films.test/lamp.mkv' }] }),
  );
  await world.addAddon('torrents', `${world.server.origin}/torrents`);
  const shown = world.open(lampCandidates);
  const present = () => streamsOf(shown().at(-1))[0];
  await vi.waitFor(() => expect(present()?.offer?.mustBeFetched).toBe(true));
  const playback = world.providers.read(currentPlaybackProvider.notifier);
  // Resolves when the present stream changes for the first time. The player must not be closed
  // before that: the search starts anew when a stream that had to be fetched is left, and one that
  // was never present can't be left.
  const isHeard = new Promise((resolve) => {
    world.providers.listen(presentStreamProvider, resolve);
  });
  playback.open(PlaybackRequest.fromCandidate(present()!));
  await isHeard;
  name = '[DB+]';
  // Until then its answer counts.
  vi.setSystemTime(Date.now() + 30_000);
  // Moving the system time replaces the date for later tests too, so it is put back here, even
  // when an expectation below fails.
  onTestFinished(() => void vi.useRealTimers());
  playback.clear();
  await vi.waitFor(() => expect(present()?.offer?.mustBeFetched).toBe(false));
});

test('the film database is asked again and again only behind a page without its title', async () => {
  const [, missing] = films;
  await world.addTitles('s1', [`${lamp!.title} (${lamp!.year})`]);
  world.filmDatabase.disturb(/./, { hangUp: true });
  const shown = world.open(lampCandidates);
  world.open(
    movieCandidatesProvider({ contentId: `movie:${missing!.number}`, title: missing!.title }),
  );
  const askedFor = (film = lamp) =>
    world.filmDatabase.requestsTo(`/tmdb/movie/${film!.number}`).length;
  // Waits for at least three more requests about the film that has no stream. That leaves time for
  // a repeat behind the other page to show up, if there were one.
  const untilAskedAgain = async () => {
    const before = askedFor(missing);
    await vi.waitFor(async () => {
      await world.time.pass(15_000);
      expect(askedFor(missing)).toBeGreaterThan(before + 2);
    });
  };
  await untilAskedAgain();
  expect(streamsOf(shown().at(-1))).toHaveLength(1);
  // Taken after the first round, so what the page of the found film asked at its start doesn't
  // count. From here on not one more request about it may come.
  const before = askedFor(lamp);
  await untilAskedAgain();
  expect(askedFor(lamp)).toBe(before);
});

test('addons count episodes in their own way', async () => {
  vi.spyOn(buildSettings, 'catalogueAddon', 'get').mockReturnValue(world.addons.catalogueUrl);
  await world.addAddon('s1');
  const thirteenth = { seriesContentId: 'tv:420001', seasonNumber: 2, episodeNumber: 1 };
  await whole(
    episodeCandidatesProvider({ ...thirteenth, seriesTitle: 'Summer Quay', episodeTitle: '' }),
  );
  // %3A is an encoded colon, so the id ends in 1:13. Season 2, episode 1 was wanted, but this
  // addon is asked for the thirteenth episode of season 1, which is the number counted across
  // seasons with twelve episodes before it.
  expect(world.addons.server.requests.at(-1)?.path).toContain('tt2000001%3A1%3A13');
});

test('what a source has is shown as soon as it answered, and one that fails takes away nothing', async () => {
  await world.addTitles('home', ['Salt Road S01E01']);
  await world.addPanel('panel');
  await world.coordinator.syncNow('panel');
  const dead = world.server.disturb('/player_api.php', { delayMs: 60_000 });
  await world.addAddon('evening');
  await world.addAddon('broken', world.addons.pageUrl);
  const shown = world.open(firstEpisode);
  const last = () => shown().at(-1);
  await vi.waitFor(() => expect(last()?.pendingSourceIds).toEqual(['panel']), 10_000);
  const [first] = shown();
  expect(first).toMatchObject({
    candidates: [],
    totalSources: 4,
    searchedSources: 0,
    pendingSourceIds: ['home', 'panel', 'evening', 'broken'],
  });
  // The broken addon counts as searched although it gave nothing: three of four sources are done,
  // and the silent panel alone keeps the search from being complete.
  expect(last()).toMatchObject({
    candidates: [{ sourceName: 'home' }, { matchKind: 'tmdbExact' }],
    searchedSources: 3,
    complete: false,
  });
  // If the sizes are already in ascending order, no state had fewer candidates than the one before
  // it, so neither the failing addon nor the slow panel made the list shorter.
  const sizes = shown().map(({ candidates }) => candidates.length);
  expect(sizes).toEqual(sizes.toSorted((a, b) => a - b));
  expect(world.providers.read(appNotificationsProvider)).toHaveLength(1);
  dead();
});

test('a title is searched again for what concerns it, not for what failed or changes all the time', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point']);
  await world.addAddon('s2');
  world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  const shown = world.open(lampCandidates);
  const asked = () => world.filmDatabase.requests.length;
  // Each request to the film database fails and the search is complete all the same. The count of
  // five is fixed, so a further question asked by the search shows up here and in the total of ten
  // below.
  await vi.waitFor(() => expect([shown().at(-1)?.complete, asked()]).toEqual([true, 5]));
  const before = shown().length;
  const sources = world.providers.read(sourcesRepositoryProvider);
  // From here on things change that have no part in this search: a count kept with the source, the
  // list of sources read again, the way a video is fitted, and a stream noted as replaced by
  // another. None of them may publish a new state.
  await sources.updateRuntimeState('s1', (source) => ({ ...source, lastIndexMovieCount: 7 }));
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  await world.providers.read(appSettingsProvider.notifier).setDefaultVideoFit('zoom');
  const [stream] = streamsOf(shown().at(-1)).map((one) => PlaybackRequest.fromCandidate(one));
  const next = { ...stream!, url: Address.parse('http://films.test/4k.mkv')! };
  await world.providers
    .read(failedStreamsProvider.notifier)
    .notePlaying(PlaybackRequest.insteadOf(stream!, next));
  // Another search for the same film asks anew, and its failure is no news for the first one.
  const other = movieCandidatesProvider({ contentId: `movie:${lamp!.number}`, title: 'Lamp' });
  await whole(other);
  await vi.waitFor(() => expect(asked()).toBe(10));
  expect(shown()).toHaveLength(before);
  // Unlike the video fit, this setting does concern the search, so saving it has to start a new
  // one, which shows as further states.
  await world.providers.read(appSettingsProvider.notifier).save({ userAgent: 'Evening/2' });
  await vi.waitFor(() => expect(shown().length).toBeGreaterThan(before));
});

test('what can be played stays so while the title is looked for anew', async () => {
  await world.addTitles('s1', ['The Lamp at Grey Point']);
  const shown = world.open(lampCandidates);
  await becomesComplete(shown);
  const before = shown().length;
  await world.addTitles('s2', ['Something Else']);
  await vi.waitFor(() => expect(shown().at(-1)).toMatchObject({ totalSources: 2, complete: true }));
  const sizes = shown().map((found) => streamsOf(found).length);
  // Looks at the states since the second source was added. Each has exactly one stream, because a
  // new search begins with the candidates of the last one; without that, an empty list would come
  // in between.
  expect(new Set(sizes.slice(before))).toEqual(new Set([1]));
});

test('the list from before ends no wait', async () => {
  await world.addTitles('s1', ['Something Else']);
  expect(streamsOf(await whole(lampCandidates))).toEqual([]);
  await world.addTitles('s2', ['The Lamp at Grey Point']);
  const shown = world.open(lampCandidates);
  expect(shown()).toEqual([]);
  // While the new search runs, the old empty list is still the provider's value. Were it taken for
  // the answer, this would come back with nothing instead of the one stream that s2 has.
  expect(streamsOf(await whole(lampCandidates))).toHaveLength(1);
});

test('a source that is being read for the first time keeps the search open, and delays nobody else', async () => {
  await world.addTitles('s1', ['Something Else']);
  const release = world.server.disturb('/player_api.php', { delayMs: 60_000 });
  await world.addPanel('panel');
  const reading = world.coordinator.syncNow('panel');
  const shown = world.open(lampCandidates);
  const left = { searchedSources: 1, pendingSourceIds: ['panel'], unreadSourceIds: ['panel'] };
  // The wait ends though the panel is still being read, but complete stays false, since the film
  // may yet turn up there. After the reading the open page finds it without being asked again.
  expect(await whole(lampCandidates)).toMatchObject({ ...left, candidates: [], complete: false });
  release();
  await reading;
  await vi.waitFor(() => expect(streamsOf(shown().at(-1))).toHaveLength(1));
  expect(shown().at(-1)?.complete).toBe(true);
});

test.each([
  [
    'was read before answers with what it has while it is read anew',
    { indexState: 'syncing' },
    true,
  ],
  ['could not be read is not waited for', { lastIndexedAt: undefined, indexState: 'error' }, true],
  ['waits to be read is no source without the film', { lastIndexedAt: undefined }, false],
] as const)('a source that %s', async (_, state, complete) => {
  // The date says that the panel has been read, and a row can take it away. Syncing with a date,
  // it answers from what it has; without a date but in error, it is given up. Without a date alone
  // it is still to be read, so finding nothing isn't final.
  await world.addPanel('panel', { lastIndexedAt: '2026-01-01T00:00:00Z', ...state });
  expect(await whole(lampCandidates)).toMatchObject({ candidates: [], complete });
});

describe('a series that a source has only from a year beside', () => {
  const episode = (episodeNumber: number) => {
    const series = { seriesContentId: 'tv:1', seriesTitle: 'Drishyam', seriesYear: '2021' };
    return episodeCandidatesProvider({
      ...series,
      seasonNumber: 1,
      episodeNumber,
      episodeTitle: '',
    });
  };
  // Has the wanted name and just the year that the playlist tells, so where the film database
  // answers with it, the playlist's entry may be this series instead of the one of 2021.
  const namesake = { id: 9, media_type: 'tv', name: 'Drishyam', first_air_date: '2022-11-18' };
  const ofThatYear = jsonAnswer({ results: [namesake] });

  beforeEach(() =>
    world.addTitles('s1', ['Drishyam (2022) S01E01', 'Drishyam (2022) S01E02', 'Vertigo (1959)']),
  );

  /** Whether it plays unasked, once all has been found without any time passing. */
  async function playsAtOnce(candidates: typeof lampCandidates): Promise<boolean> {
    const shown = world.open(candidates);
    await vi.waitFor(async () => {
      // Zero milliseconds run what is due now and nothing later. A search that waits for a limit
      // doesn't become complete this way, and the expectation fails.
      await world.time.pass(0);
      expect(shown().at(-1)?.complete).toBe(true);
    });
    return streamsOf(shown().at(-1)).some(isSure);
  }

  test.each([
    ['all', /./],
    ['namesakes', '/tmdb/search/multi'],
  ])(
    'waits once for a film database that is silent on %s, and no other title does',
    async (_, path) => {
      world.filmDatabase.disturb(path, { delayMs: 60_000 });
      const shown = world.open(episode(1));
      await vi.waitFor(() => expect(streamsOf(shown().at(-1))).toHaveLength(1));
      // The limit is exactly three seconds: after 2,999 ms the search is still open, one more and
      // it is complete without the answer. As no namesake is known then, the entry from the year
      // beside plays.
      await world.time.pass(2_999);
      expect(shown().at(-1)?.complete).toBe(false);
      await world.time.pass(1);
      await vi.waitFor(() => expect(shown().at(-1)?.complete).toBe(true));
      expect(streamsOf(shown().at(-1)).map(isSure)).toEqual([true]);
      // The silence is remembered beyond the first search. Neither the next episode nor Vertigo,
      // which is wanted from 1958 and listed with 1959, spends another three seconds, though both
      // have the same doubt about the year.
      expect(await playsAtOnce(episode(2))).toBe(true);
      const vertigo = { contentId: 'movie:2', title: 'Vertigo', year: '1958' };
      expect(await playsAtOnce(movieCandidatesProvider(vertigo))).toBe(true);
    },
  );

  test('plays at once where the film database refuses to answer', async () => {
    // A refusal comes at once, unlike silence, so there is nothing to wait for. It names no other
    // series either, and the entry from the year beside counts as sure.
    world.filmDatabase.disturb(/./, { answer: { status: 503 } });
    expect(await playsAtOnce(episode(1))).toBe(true);
  });

  test('waits no longer than its page did', async () => {
    world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    const page = shownSeriesProvider({ id: 'tv:1', idProvider: 'tmdb' });
    // The listener does nothing with what it hears; it is there to make the page's provider run,
    // which asks the film database first.
    world.providers.listen(page, () => undefined);
    // These are the three seconds that the search itself would have waited. The page has spent
    // them, so the episode goes on at once.
    await world.time.pass(3_000);
    expect(await playsAtOnce(episode(1))).toBe(true);
  });

  test('is chosen by people when the film database says so that was silent a minute ago', async () => {
    const wake = world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    const page = shownSeriesProvider({ id: 'tv:2', idProvider: 'tmdb' });
    world.providers.listen(page, () => undefined);
    // The page of another series has met the silence, but after a minute that no longer counts.
    // The film database is waited for again, and its answer, slow as it is, names the series of
    // 2022: the episode isn't sure.
    await world.time.pass(60_000);
    wake();
    world.filmDatabase.disturb('/tmdb/search/multi', { answer: ofThatYear, delayMs: 60 });
    expect(await playsAtOnce(episode(1))).toBe(false);
  });

  test('is chosen by people when another one came out in that year, and all its episodes ask for that once', async () => {
    world.filmDatabase.disturb('/tmdb/search/multi', { answer: ofThatYear });
    expect(await Promise.all([1, 2].map((number) => playsAtOnce(episode(number))))).toEqual([
      false,
      false,
    ]);
    // Both episodes are searched at the same time and have the same doubt, yet one question about
    // the series' name serves them both.
    expect(world.filmDatabase.requestsTo('/tmdb/search/multi')).toHaveLength(1);
  });

  test('is chosen by people also when the film database says so late', async () => {
    // The promise calls its function at once, so tell is already the real resolve when it is used
    // below; the empty function just gives the variable a value until then.
    let tell = (): void => undefined;
    const until = new Promise<void>((resolve) => {
      tell = resolve;
    });
    world.filmDatabase.disturb('/tmdb/search/multi', { answer: ofThatYear, until });
    const shown = world.open(episode(1));
    await becomesComplete(shown);
    // The wait has run out, so the episode is sure for now. When the namesake is told afterwards,
    // the open page takes that back and leaves the choice to people.
    expect(streamsOf(shown().at(-1)).map(isSure)).toEqual([true]);
    tell();
    await vi.waitFor(() => expect(streamsOf(shown().at(-1)).map(isSure)).toEqual([false]));
  });
});
