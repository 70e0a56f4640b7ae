/*
 * Checks which version of a film or an episode is offered and recommended, in a simulated world
 * with its own panels, film database and clock. A test first sets how the film database answers,
 * then fills and syncs a panel, and then opens a candidates provider. Opening gives a function
 * that returns the states shown so far, whose last one is the current one. Time passes only where
 * a test lets it, so that waiting and giving up can be checked to the millisecond.
 */
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { isSure } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../ranking/rank_stream_candidates.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { episodeCandidatesProvider } from './episode_candidates.ts';
import { type MovieStreamsQuery, movieCandidatesProvider } from './movie_candidates.ts';

const [lamp] = films;

let world: StreamsWorld;
// The viewer prefers French in each test, so a French version wins wherever it is surely the
// wanted title. A version in another language that wins shows that the French one was doubted,
// missing or late.
beforeEach(async () => {
  world = await createStreamsWorld();
  const settings = world.providers.read(appSettingsProvider.notifier);
  await settings.save({ preferredAudioLanguageCode: 'fr' });
});
afterEach(() => world.end());

/** A panel with these films, some of them with the number of the film database. */
async function addFilms(numbers: Readonly<Record<string, number | undefined>>): Promise<void> {
  // The order of the keys decides the stream ids: the first film gets 70, the second 71. The list
  // has to be in place before the sync, which brings it into the index.
  world.panel.lists['get_vod_streams'] = Object.entries(numbers).map(([name, tmdb], place) => ({
    stream_id: 70 + place,
    name,
    tmdb,
  }));
  await world.addPanel('panel');
  await world.coordinator.syncNow('panel');
}

type Shown = ReturnType<StreamsWorld['open']>;

/**
 * Empty as long as no state has been shown.
 */
const streamsIn = (shown: Shown) => shown().at(-1)?.candidates ?? [];

/**
 * Reads the ranking anew on each call, so it follows the settings of the current world.
 */
const rank = (candidates: readonly StreamCandidate[]) =>
  rankStreamCandidates(candidates, world.providers.read(candidateRankingProvider));

/** What plays once all sources have answered, without any time passing. */
async function playsAtOnce(shown: Shown): Promise<string | undefined> {
  // Passing zero milliseconds lets pending work go on without moving the clock. A search that
  // still waits for a delay doesn't become complete here, and the test fails.
  await vi.waitFor(async () => {
    await world.time.pass(0);
    expect(shown().at(-1)?.complete).toBe(true);
  });
  return rank(streamsIn(shown)).recommended?.label;
}

const openFilm = (film: MovieStreamsQuery) => world.open(movieCandidatesProvider(film));

/**
 * In the tests with this film 1640 is its own number, and 7 is that of another film.
 */
const crash = { contentId: 'movie:1640', title: 'Crash', year: '2004' };

/** The film database's list of films that are called so. */
function answerNamesakes(...years: readonly number[]): void {
  // The namesakes share the number 7 and differ in their year. Without years the answer is an
  // empty list, which says that there is no namesake, unlike a request that fails.
  const film = { id: 7, media_type: 'movie', title: 'Crash' };
  const results = years.map((year) => ({ ...film, release_date: `${year}-05-06` }));
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results }) });
}

// The wanted film is of 2004. "FR" means that the version without a number counts as the same film
// and wins by its language, "EN" that it stays in doubt. In the third case the film of 1996 makes
// the difference: the French name has no year and could mean either. In the last one the year is
// right, but two numbers share it.
test.each<[string, Record<string, number | undefined>, number[], string]>([
  ['of its year', { 'EN - Crash (2004)': 1640, 'FR - Crash (2004)': undefined }, [1996], 'FR'],
  ['with the only film of its name', { 'EN - Crash': 1640, 'FR - Crash': undefined }, [], 'FR'],
  ['that may be a namesake', { 'EN - Crash': 1640, 'FR - Crash': undefined }, [1996], 'EN'],
  ['of a remake', { 'EN - Crash (2004)': 1640, 'FR - Crash (1996)': undefined }, [], 'EN'],
  [
    'of its year, though the remake is there, too,',
    { 'EN - Crash (2004)': 1640, 'DE - Crash': 7, 'FR - Crash (2004)': undefined },
    [1996],
    'FR',
  ],
  [
    'where two of that year have numbers',
    { 'EN - Crash (2004)': 1640, 'DE - Crash (2004)': 7, 'FR - Crash (2004)': undefined },
    [],
    'EN',
  ],
])('beside a numbered film in another language one %s', async (_, numbers, years, tag) => {
  answerNamesakes(...years);
  await addFilms(numbers);
  expect(await playsAtOnce(openFilm(crash))).toMatch(tag);
});

test.each([
  ['FR - Crash (2004)', 'FR - Crash (2004) VOSTFR'],
  // The source tells only what isn't dubbed.
  ['Crash (2004)', 'Crash (2004) VOSTFR'],
])('%j plays before %j, though only that has the number', async (dubbed, subtitled) => {
  answerNamesakes();
  // Without categories, only the names can tell a language.
  world.panel.lists['get_vod_categories'] = [];
  world.panel.lists['get_series_categories'] = [];
  // The subtitled version comes first and has the number, so neither its place nor its number may
  // outweigh the dubbing.
  await addFilms({ [subtitled]: 1640, [dubbed]: undefined });
  expect(await playsAtOnce(openFilm(crash))).toBe(dubbed);
});

test('what tells no language may be in any where its source has others, too', async () => {
  answerNamesakes();
  // All three carry the right number, so that only the language is in question. The German one
  // shows that the source has several languages, which makes the plain name no proof of French.
  await addFilms({ 'Crash (2004)': 1640, 'Crash (2004) VOSTFR': 1640, 'DE - Crash (2004)': 1640 });
  expect(await playsAtOnce(openFilm(crash))).toBe('Crash (2004) VOSTFR');
});

test('what is called like a film in many languages is no uncertain match once the film database knows no namesake', async () => {
  answerNamesakes();
  // The French one has neither a number nor a year. It can become sure only through the empty list
  // of namesakes.
  await addFilms({ '[MULTI] Crash': 1640, '[FR] Crash': undefined });
  const shown = openFilm(crash);
  await vi.waitFor(() => expect(streamsIn(shown).filter(isSure)).toHaveLength(2));
});

test('versions with other names are shown before the film database tells of namesakes, and it is asked only of those in the language of the viewer', async () => {
  // Both names are given as alternative titles, so the Italian version is found as well and can
  // show that it isn't asked about.
  const titles = ['Collision', 'Contatto fisico'].map((title) => ({ iso_3166_1: 'FR', title }));
  const otherTitles = '/tmdb/movie/1640/alternative_titles';
  world.filmDatabase.disturb(otherTitles, { answer: jsonAnswer({ titles }) });
  // Holds the answer back until the returned function is called.
  const tellNamesakes = world.filmDatabase.hold('/tmdb/search/multi', jsonAnswer({ results: [] }));
  await addFilms({
    '[MULTI] Crash': 1640,
    '[FR] Collision': undefined,
    '[IT] Contatto fisico': undefined,
  });
  const shown = openFilm(crash);
  // This has to come before the release: the three versions are there while the question about
  // namesakes is still open.
  await vi.waitFor(() => expect(streamsIn(shown)).toHaveLength(3));
  tellNamesakes();
  // The numbered film and "Collision" are sure now. The Italian one stays unsure, and the single
  // request shows that its name was not looked up.
  await vi.waitFor(() => expect(streamsIn(shown).filter(isSure)).toHaveLength(2));
  expect(world.filmDatabase.requestsTo('/tmdb/search/multi')).toHaveLength(1);
});

// None of these has the number 1640, so names, years and namesakes decide. No label means that
// nothing is recommended. The number 7 rules a film out only if the film database knows a
// namesake; with an empty list it is taken for a mistake. In the last case the year 2004 makes the
// English one sure, while the French one may be the film of 1996.
test.each<[string, Record<string, number | undefined>, number[], string | undefined]>([
  ['with the number of a namesake', { 'FR - Crash': 7 }, [1996], undefined],
  ['with a wrong number', { 'FR - Crash': 7 }, [], 'FR - Crash'],
  ['beside a namesake', { 'FR - Crash': undefined, 'EN - Crash': 7 }, [1996], undefined],
  [
    'that tells its year beside a namesake',
    { 'FR - Crash': undefined, 'EN - Crash (2004)': undefined, 'DE - Crash': 7 },
    [1996],
    'EN - Crash (2004)',
  ],
])('of films without the wanted number one %s', async (_, numbers, years, label) => {
  answerNamesakes(...years);
  await addFilms(numbers);
  expect(await playsAtOnce(openFilm(crash))).toBe(label);
});

test.each([{ answer: { status: 503 } }, { delayMs: 60_000 }])(
  'what has the number of another film plays while the film database does not tell whether it is one: %j',
  async (trouble) => {
    // The pattern fits any path, so no question to the film database is answered in time.
    world.filmDatabase.disturb(/./, trouble);
    await addFilms({ 'FR - Crash': 7, 'EN - Crash': undefined });
    const shown = openFilm(crash);
    // The search may wait for the film database here, so the clock moves a second with each try
    // until it is complete. Only then can playsAtOnce look at the result without passing time.
    await vi.waitFor(async () => {
      await world.time.pass(1_000);
      expect(shown().at(-1)?.complete).toBe(true);
    });
    expect(await playsAtOnce(shown)).toBe('FR - Crash');
  },
);

// With an empty answer instead of the failure the French one would play, as in the second case of
// the first table. A failed request must not be read as "no namesakes".
test('a film without a year is no other version while nobody knows whether it has namesakes', async () => {
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: { status: 503 } });
  await addFilms({ 'EN - Crash': 1640, 'FR - Crash': undefined });
  expect(await playsAtOnce(openFilm(crash))).toBe('EN - Crash');
});

/**
 * The same film opened under its French title, which the names in the panels below don't contain.
 */
const french = { contentId: `movie:${lamp!.number}`, title: lamp!.frenchTitle, year: '2021' };

// The numbered version is found by its number. The French one has just the English name, which
// counts because the film database lists it for this film.
test('the name that a numbered film has leads to others, once the film database knows it', async () => {
  await addFilms({
    'EN - The Lamp at Grey Point (2021)': lamp!.number,
    'FR - The Lamp at Grey Point (2021)': undefined,
  });
  expect(await playsAtOnce(openFilm(french))).toBe('FR - The Lamp at Grey Point (2021)');
});

test('a wrong number brings no other film', async () => {
  // The number still brings the English film itself, but "Glass" is no name of the wanted film, so
  // the French one of that name must not follow.
  await addFilms({ 'EN - Glass (2021)': lamp!.number, 'FR - Glass (2021)': undefined });
  expect(await playsAtOnce(openFilm(french))).toBe('EN - Glass (2021)');
});

test('a silent film database delays nobody whom it could not help', async () => {
  // Each answer would take a minute, yet playsAtOnce lets no time pass. Neither version is in
  // French, so knowing more about the German one would not be worth a wait.
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  await addFilms({
    'EN - The Lamp at Grey Point (2021)': lamp!.number,
    'DE - The Lamp at Grey Point (2021)': undefined,
  });
  expect(await playsAtOnce(openFilm(french))).toBe('EN - The Lamp at Grey Point (2021)');
});

describe('a film under its name in the language of the viewer', () => {
  // Here the English title is opened, and the French name has to come from the film database.
  const english = { ...french, title: lamp!.title };
  // The best label of each state in turn, undefined for a state without candidates.
  const labelsOf = (shown: Shown) =>
    shown().map(({ candidates }) => rank(candidates).candidates[0]?.label);

  // The number goes to the German version under the French name, while the French version has none
  // in either run.
  test.each([undefined, lamp!.number])(
    'is the first to be offered, whether or not others have the number (%s)',
    async (number) => {
      await addFilms({
        'EN - The Lamp at Grey Point (2021)': lamp!.number,
        [`DE - ${lamp!.frenchTitle} (2021)`]: number,
        [`FR - ${lamp!.frenchTitle} (2021)`]: undefined,
      });
      const shown = openFilm(english);
      await playsAtOnce(shown);
      // Looks at the first label that was ever offered, not at the last: an English offer that is
      // replaced later would fail, too.
      expect(labelsOf(shown).find(Boolean)).toMatch('FR');
    },
  );

  test.each([
    [' (2021)', 'FR'],
    // Maybe the other one of its name.
    ['', 'DE'],
  ])('plays from a playlist that calls it so%s: %s', async (year, tag) => {
    // The same playlist has a film of 1950 under the French name, so a French entry without a year
    // may be that one. The German entry is sure by its year.
    const titles = [`FR - ${lamp!.frenchTitle} (1950)`, 'DE - The Lamp at Grey Point (2021)'];
    await world.addTitles('list', [...titles, `FR - ${lamp!.frenchTitle}${year}`]);
    expect(await playsAtOnce(openFilm(english))).toMatch(tag);
  });

  test('is not waited for where others may be in that language, too', async () => {
    world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    const title = 'The Lamp at Grey Point (2021)';
    // "FR - Amadeus" proves that the source has French titles, which by itself would be a reason
    // to wait. The plain title may be French, however, so it is offered without delay.
    await addFilms({ [title]: undefined, [`EN - ${title}`]: undefined, 'FR - Amadeus': 2 });
    expect(await playsAtOnce(openFilm(english))).toBe(title);
  });

  test('keeps the others back for a moment only, and only where its source has titles in that language', async () => {
    world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    await addFilms({ 'EN - The Lamp at Grey Point (2021)': lamp!.number, 'FR - Amadeus': 2 });
    // The spy only listens. The clock must not move before the source is known to have French
    // titles, or the 600 ms would not be measured from the start of the wait.
    const language = vi.spyOn(SearchIndexRepository.prototype, 'hasLanguage');
    const shown = openFilm(english);
    await vi.waitFor(() => expect(language).toHaveResolvedWith(true));
    await world.time.pass(599);
    // One state without candidates after 599 ms; the next millisecond ends the wait.
    expect(labelsOf(shown)).toEqual([undefined]);
    await world.time.pass(1);
    await vi.waitFor(() => expect(shown().at(-1)?.complete).toBe(true));
    expect(labelsOf(shown).at(-1)).toMatch('EN');
  });
});

/** A panel with these series, each with two episodes of its own; the answer tells which were asked for them. */
async function addSeries(
  series: readonly {
    readonly name: string;
    readonly releaseDate?: string;
    readonly tmdb?: number;
    readonly episodes?: readonly number[];
  }[],
  beforeAnswer?: (name: string) => Promise<void> | undefined,
): Promise<readonly string[]> {
  // Names are noted before the answer is held back, so a test can see that a series was asked for
  // while the panel is still silent.
  const asked: string[] = [];
  const panel = await StandInServer.start();
  onTestFinished(() => panel.close());
  panel.serve('/player_api.php', async ({ query }) => {
    const action = query.get('action');
    if (action === 'get_series') {
      // Series ids count from 1 in the order given, hence the step back by one when a series is
      // looked up by its id.
      return jsonAnswer(series.map((one, id) => ({ ...one, series_id: id + 1 })));
    }
    // A request without an action is the login. Other actions, such as the list of films, get an
    // empty list.
    if (action !== 'get_series_info') return jsonAnswer(action ? [] : { user_info: { auth: 1 } });
    const id = Number(query.get('series_id'));
    const { name, episodes = [1, 2] } = series[id - 1]!;
    asked.push(name);
    await beforeAnswer?.(name);
    // Keeps the ids of episodes apart between series: the first two episodes of the second series
    // are 102 and 202.
    const listed = episodes.map((number) => ({ id: 100 * number + id, episode_num: number }));
    return jsonAnswer({ episodes: { 1: listed } });
  });
  const configValues = { baseUrl: panel.origin, username: 'anna', password: 'lamp' };
  await world.addPanel('panel', { configValues });
  await world.coordinator.syncNow('panel');
  return asked;
}

/**
 * The empty episode title means that it is unknown, so the series and the number have to do.
 */
const firstEpisode = (seriesYear: string, number = 1, episodeNumber = 1) =>
  episodeCandidatesProvider({
    seriesContentId: `tv:${number}`,
    seriesTitle: 'Salt Path',
    seriesYear,
    seasonNumber: 1,
    episodeNumber,
    episodeTitle: '',
  });

test('of a panel with a series in nine languages the viewer waits for one, and each is asked for once', async () => {
  const names = ['AR', 'DE', 'EN', 'ES', 'FR', 'IT', 'NL', 'PL', 'TR'].map(
    (tag) => `${tag} - Salt Path`,
  );
  let letOthersAnswer = (): void => undefined;
  const others = new Promise<void>((resolve) => {
    letOthersAnswer = resolve;
  });
  // AR and FR answer at once, the other seven when they are let go.
  const asked = await addSeries(
    names.map((name) => ({ name })),
    (name) => (/^(AR|FR)/.test(name) ? undefined : others),
  );
  const episode = firstEpisode('2021');
  const shown = world.open(episode);
  // The search counts as complete although seven series are still unanswered.
  expect(await playsAtOnce(shown)).toMatch('FR');
  letOthersAnswer();
  await vi.waitFor(() => expect(streamsIn(shown)).toHaveLength(names.length));
  // Makes the search start over. The list of requests below must still hold each name once, so
  // what was read before is taken from the index.
  world.providers.invalidate(episode);
  expect(await playsAtOnce(shown)).toMatch('FR');
  expect(asked.toSorted()).toEqual(names);
});

describe('a series that a slow panel has in the language of the viewer', () => {
  const names = [saltRoad.title, 'Salt Path', 'Twins'];
  // A playlist has each series in English without any delay, so there is something to offer while
  // the panel is silent.
  const inEnglish = names.map((name) => `EN - ${name} S01E01`);
  const openSeries = (title = saltRoad.title) => {
    const number = title === saltRoad.title ? saltRoad.number : 1;
    const series = { seriesContentId: `tv:${number}`, seriesTitle: title, seriesYear: '2024' };
    const episode = { seasonNumber: 1, episodeNumber: 1, episodeTitle: '' };
    return world.open(episodeCandidatesProvider({ ...series, ...episode }));
  };
  // The earliest offer among the states so far. States without candidates are left out, and the
  // look is repeated until there is an offer.
  const offersFirst = (shown: Shown) =>
    vi.waitFor(() => {
      const offers = shown().flatMap(
        ({ candidates }) => rank(candidates).candidates[0]?.label ?? [],
      );
      expect(offers).not.toEqual([]);
      return offers[0];
    });
  /** Until something is held back, and the panel was asked for what may be waited for. */
  const isAsked = (asked: readonly string[], name: string) =>
    vi.waitFor(() => {
      expect(asked).toContain(name);
      expect(world.time.delaysMs).toContain(600);
    });
  /** The same once it is known to be worth it. */
  const isWaiting = async (asked: readonly string[], name: string, seriesId = 1) => {
    // The series id is the place of the series in the list given to addSeries, counted from 1.
    await isAsked(asked, name);
    await vi.waitFor(() => expect(lookup.mock.calls).toContainEqual(['panel', [seriesId]]));
  };
  const lookup = vi.spyOn(SearchIndexRepository.prototype, 'seriesWithEpisodes');
  let answer = (): void => undefined;
  let isAnswered: Promise<void>;
  // Replaces both the promise and the function that resolves it. Requests read the promise when
  // they arrive, so those made earlier keep the old one, and if that was not resolved by then,
  // they stay unanswered.
  const becomeSilent = () => {
    isAnswered = new Promise((resolve) => {
      answer = resolve;
    });
  };
  beforeEach(() => {
    // The spy is shared by these tests; an old call with the same series id would end a wait too
    // early.
    lookup.mockClear();
    becomeSilent();
  });

  test.each<[string, number | undefined]>([
    ['FR - Salt Road', undefined],
    ['FR - Sel', saltRoad.number],
    // Only the film database knows that name.
    [`FR - ${saltRoad.frenchTitle}`, undefined],
  ])('is the first to be offered beside a quick playlist: %s (%s)', async (name, tmdb) => {
    const asked = await addSeries([{ name, tmdb }], () => isAnswered);
    await world.addTitles('list', inEnglish);
    const shown = openSeries();
    await isWaiting(asked, name);
    // Far beyond the 600 ms that a mere chance is worth, and the English version must still not
    // have been offered.
    await world.time.pass(2_900);
    answer();
    expect(await offersFirst(shown)).toMatch('FR');
  });

  test('is waited for once in vain, and again after the panel has answered in time', async () => {
    const [first, second, third] = names;
    const series = names.map((name) => ({ name: `FR - ${name}` }));
    const asked = await addSeries(series, () => isAnswered);
    await world.addTitles('list', inEnglish);
    const unanswered = openSeries(first);
    await isWaiting(asked, `FR - ${first}`);
    // The panel stays silent, so the clock runs until the search gives up on it and offers the
    // English version.
    await vi.waitFor(async () => {
      await world.time.pass(1_000);
      expect(streamsIn(unanswered)).not.toEqual([]);
    });

    becomeSilent();
    const late = openSeries(second);
    // After that failure the panel gets the short wait only: the English version is there after
    // 600 ms, and the French one joins it once the panel answers.
    await isAsked(asked, `FR - ${second}`);
    await world.time.pass(600);
    expect(await offersFirst(late)).toMatch('EN');
    answer();
    await vi.waitFor(() => expect(streamsIn(late)).toHaveLength(2));

    becomeSilent();
    const inTime = openSeries(third);
    // The late answer has restored the trust in the panel, so the long wait applies again, now for
    // the third series.
    await isWaiting(asked, `FR - ${third}`, 3);
    await world.time.pass(2_900);
    answer();
    expect(await offersFirst(inTime)).toMatch('FR');
  });

  test('is still waited for after the panel had no episodes of another one', async () => {
    const [first, second] = names;
    // An empty list of episodes is an answer, too. It leaves nothing French to offer for the first
    // series but must not count as silence against the second.
    const series = [{ name: `FR - ${first}`, episodes: [] }, { name: `FR - ${second}` }];
    const asked = await addSeries(series, () => isAnswered);
    await world.addTitles('list', inEnglish);
    const empty = openSeries(first);
    await isWaiting(asked, `FR - ${first}`);
    answer();
    expect(await offersFirst(empty)).toMatch('EN');

    becomeSilent();
    const next = openSeries(second);
    await isWaiting(asked, `FR - ${second}`, 2);
    await world.time.pass(2_900);
    answer();
    expect(await offersFirst(next)).toMatch('FR');
  });

  test('keeps nobody from what an addon has', async () => {
    const asked = await addSeries([{ name: 'FR - Salt Road' }], () => isAnswered);
    await world.addTitles('list', inEnglish);
    await world.addAddon('addon');
    const shown = openSeries();
    // The panel is not released in this test, so what is offered after 600 ms cannot have waited
    // for it.
    await isWaiting(asked, 'FR - Salt Road');
    await world.time.pass(600);
    await offersFirst(shown);
  });
});

test.each(['Salt Path VF', 'Salt Path'])(
  'the series %j is read together with its subtitled version',
  async (name) => {
    // The subtitled version comes first in the list. The exact label, such as "Salt Path VF E1",
    // shows that the other one was read and chosen.
    await addSeries([{ name: 'Salt Path VOSTFR' }, { name }]);
    expect(await playsAtOnce(world.open(firstEpisode('2021')))).toBe(`${name} E1`);
  },
);
test('the next episode has all versions, too, when those in other languages are read for the one before just then', async () => {
  let letOthersAnswer = (): void => undefined;
  const others = new Promise<void>((resolve) => {
    letOthersAnswer = resolve;
  });
  await addSeries(
    ['AR', 'DE', 'FR'].map((tag) => ({ name: `${tag} - Salt Path` })),
    (name) => (name.startsWith('DE') ? others : undefined),
  );
  const first = world.open(firstEpisode('2021'));
  expect(await playsAtOnce(first)).toMatch('FR');
  const index = world.providers.read(searchIndexRepositoryProvider);
  const search = index.searchEpisodeTitles.bind(index);
  // Forces the unlucky order: the query for the second episode runs while the German series is
  // unread, and its result is handed over only after the first episode's search has shown all
  // three. The next episode must notice that its result is out of date.
  vi.spyOn(index, 'searchEpisodeTitles').mockImplementationOnce(async (...wanted) => {
    const found = await search(...wanted);
    letOthersAnswer();
    await vi.waitFor(() => expect(streamsIn(first)).toHaveLength(3));
    return found;
  });
  const next = world.open(firstEpisode('2021', 1, 2));
  await vi.waitFor(() => expect(streamsIn(next)).toHaveLength(3));
});

test('a silent film database keeps no version of a series from those who want another', async () => {
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  await addSeries([
    { name: 'DE - Salt Path' },
    { name: 'EN - Salt Path' },
    { name: 'FR - Salt Path' },
  ]);
  const shown = world.open(firstEpisode('2021'));
  expect(await playsAtOnce(shown)).toMatch('FR');
  // No time passes here either, so the other two versions don't depend on the film database.
  await vi.waitFor(() => expect(streamsIn(shown)).toHaveLength(3));
});

test('of two series that a panel calls the same that of the wanted year plays', async () => {
  await addSeries([
    { name: 'FR - Salt Path', releaseDate: '1998-10-07' },
    { name: 'FR - Salt Path HD', releaseDate: '2018-10-14' },
  ]);
  // Both keys have the same number and title; the year alone has to lead to the right release
  // date.
  expect(await playsAtOnce(world.open(firstEpisode('1998')))).toBe('FR - Salt Path E1');
  expect(await playsAtOnce(world.open(firstEpisode('2018')))).toBe('FR - Salt Path HD E1');
});

test('who looked at a series does not get it for another one of its name', async () => {
  const namesake = { id: 2, media_type: 'tv', name: 'Salt Path', first_air_date: '1998-10-07' };
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results: [namesake] }) });
  await addSeries([
    { name: 'FR - Salt Path', tmdb: 2 },
    { name: 'FR - Salt Path HD' },
    { name: 'EN - Salt Path (2018)' },
  ]);
  // Has to come first, as it brings the French series of 1998 into use. The second one must then
  // avoid both French entries: one has the number of the namesake, the other has neither a number
  // nor a year. The English one tells its year.
  expect(await playsAtOnce(world.open(firstEpisode('1998', 2)))).toMatch('FR');
  expect(await playsAtOnce(world.open(firstEpisode('2018')))).toMatch('EN');
});
