import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { films } from '../../../test/world/titles.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../ranking/rank_stream_candidates.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { type MovieStreamsQuery, movieCandidatesProvider } from './movie_candidates.ts';

const [lamp] = films;

let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld();
  const settings = world.providers.read(appSettingsProvider.notifier);
  await settings.save({ preferredAudioLanguageCode: 'fr' });
});
afterEach(() => world.end());

/** A panel with these films, some of them with the number of the film database. */
async function addFilms(numbers: Readonly<Record<string, number | undefined>>): Promise<void> {
  world.panel.lists['get_vod_streams'] = Object.entries(numbers).map(([name, tmdb], place) => ({
    stream_id: 70 + place,
    name,
    tmdb,
  }));
  await world.addPanel('panel');
  await world.coordinator.syncNow('panel');
}

/** What plays once all has been found without any time passing; none where something is still waited for. */
async function playsAtOnce(film: MovieStreamsQuery): Promise<string | undefined> {
  const shown = world.open(movieCandidatesProvider(film));
  await vi.waitFor(async () => {
    await world.time.pass(0);
    expect(shown().at(-1)?.complete).toBe(true);
  });
  const found = shown()
    .at(-1)!
    .groups.flatMap(({ candidates }) => candidates);
  const ranking = world.providers.read(candidateRankingProvider);
  return rankStreamCandidates(found, ranking).recommended?.label;
}

const crash = { contentId: 'movie:1640', title: 'Crash', year: '2004' };

/** The film database's list of films that are called so. */
function answerNamesakes(...years: readonly number[]): void {
  const film = { id: 7, media_type: 'movie', title: 'Crash' };
  const results = years.map((year) => ({ ...film, release_date: `${year}-05-06` }));
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: jsonAnswer({ results }) });
}

test.each<[string, Record<string, number | undefined>, number[], string]>([
  ['of its year', { 'EN - Crash (2004)': 1640, 'FR - Crash (2004)': undefined }, [1996], 'FR'],
  ['with the only film of its name', { 'EN - Crash': 1640, 'FR - Crash': undefined }, [], 'FR'],
  ['that may be a namesake', { 'EN - Crash': 1640, 'FR - Crash': undefined }, [1996], 'EN'],
  ['of a remake', { 'EN - Crash (2004)': 1640, 'FR - Crash (1996)': undefined }, [], 'EN'],
  [
    'where two of that year have numbers',
    { 'EN - Crash (2004)': 1640, 'DE - Crash (2004)': 7, 'FR - Crash (2004)': undefined },
    [],
    'EN',
  ],
])('beside a numbered film in another language one %s', async (_, numbers, years, tag) => {
  answerNamesakes(...years);
  await addFilms(numbers);
  expect(await playsAtOnce(crash)).toMatch(tag);
});

test('a film without a year is no other version while nobody knows whether it has namesakes', async () => {
  world.filmDatabase.disturb('/tmdb/search/multi', { answer: { status: 503 } });
  await addFilms({ 'EN - Crash': 1640, 'FR - Crash': undefined });
  expect(await playsAtOnce(crash)).toBe('EN - Crash');
});

const french = { contentId: `movie:${lamp!.number}`, title: lamp!.frenchTitle, year: '2021' };

test('a wrong number brings no other film', async () => {
  await addFilms({ 'EN - Glass (2021)': lamp!.number, 'FR - Glass (2021)': undefined });
  expect(await playsAtOnce(french)).toBe('EN - Glass (2021)');
});

test('a silent film database delays only whom it could help', async () => {
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  await addFilms({
    'EN - The Lamp at Grey Point (2021)': lamp!.number,
    'DE - The Lamp at Grey Point (2021)': undefined,
  });
  expect(await playsAtOnce(french)).toBe('EN - The Lamp at Grey Point (2021)');
});
