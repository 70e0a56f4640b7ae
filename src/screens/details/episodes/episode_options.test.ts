/*
 * Runs the episode menu and its choices on a device of a simulated sync world, then checks the
 * text people get and the progress that was stored. choose() builds the season and reads the
 * progress afresh before it calls changeWatched, so a second choice sees what the first one wrote.
 * A new world is made before each test and ended after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { serveFilmDatabase } from '../../../../test/world/film_database/film_database.ts';
import {
  createSyncWorld,
  type SyncDevice,
  type SyncWorld,
} from '../../../account/sync/testing/sync_world.ts';
import type { TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { OrvyLocale } from '../../../core/texts/orvy_locale.ts';
import { playbackProgressRepositoryProvider } from '../../../watch_state/playback_progress_repository.ts';
import { progressByEpisode } from '../facts/episode_facts.ts';
import { changeWatched, type EpisodeOption, episodeOptions } from './episode_options.ts';

/**
 * The key by which records of the whole series are listed; adding a season and an episode number
 * makes it the identity of one episode.
 */
const series = { provider: 'tmdb', mediaType: 'episode', contentId: 'tv:420001' };
const snapshot = { title: 'Summer Quay', provider: 'tmdb', mediaType: 'tv' };

let world: SyncWorld;
let phone: SyncDevice;

// The film database is in place before the device starts, so requests made during the start are
// answered as well.
beforeEach(async () => {
  world = await createSyncWorld();
  serveFilmDatabase(world.backend.server);
  phone = await world.startDevice();
});
afterEach(() => world.end());

/** Six, of which the fourth comes out tomorrow. */
function episodes(): readonly TmdbEpisode[] {
  // Days are counted from the device's clock, so that "tomorrow" agrees with the time the code
  // under test sees.
  const { now } = phone.core.time;
  const day = (offset: number) => {
    // The Date constructor carries days over the end of a month: 31 March with an offset of 1
    // becomes 1 April. Noon keeps clear of the hours around midnight where clocks may change, and
    // the Swedish format writes the day as year-month-day.
    const date = new Date(now.getFullYear(), now.getMonth(), now.getDate() + offset, 12);
    return date.toLocaleDateString('sv-SE');
  };
  return [1, 2, 3, 4, 5, 6].map((episodeNumber) => ({
    seasonNumber: 1,
    episodeNumber,
    name: '',
    overview: '',
    runtimeMinutes: 42,
    airDate: day(episodeNumber === 4 ? 1 : 0),
  }));
}

/**
 * Holds unfinished records too, including the one laid ready for the next episode, hence the
 * filters on completed in the tests.
 */
const watched = () => phone.app.read(playbackProgressRepositoryProvider).listForTitle(series);

/** What people read afterwards. */
async function choose(
  option: Exclude<EpisodeOption, 'sources'>,
  number: number,
  language: OrvyLocale = 'en',
) {
  const season = { series, snapshot, episodes: episodes() };
  const progress = progressByEpisode(await watched());
  const texts = lookupOrvyL10n(language);
  // Episode numbers start at 1, the list at 0.
  const episode = season.episodes[number - 1]!;
  return changeWatched(phone.app, option, episode, { ...season, progress }, texts);
}

test.each<[string, OrvyLocale, string, string]>([
  ['Pacific/Auckland', 'en', '4 episodes marked as watched', 'Already all watched'],
  ['America/Los_Angeles', 'fr', '4 épisodes marqués comme vus', 'Déjà tout vu'],
])('in %s what comes out tomorrow was not seen today', async (zone, language, marked, again) => {
  // Set before choose() builds the air dates, which are reckoned in local time. The two zones lie
  // on either side of UTC, so a day taken in UTC instead of locally could shift in one of them.
  vi.stubEnv('TZ', zone);
  expect(await choose('previousWatched', 5, language)).toBe(marked);
  const seen = (await watched()).filter(({ completed }) => completed);
  // Choosing episode 5 covers 1 to 5, but 4 airs tomorrow and is passed over, which leaves the
  // four that the message counts.
  expect(new Set(seen.map(({ identity }) => identity.episodeNumber))).toEqual(
    new Set([1, 2, 3, 5]),
  );
  expect(await choose('previousWatched', 5, language)).toBe(again);
});

test('what is offered for an episode follows from how far it was seen', async () => {
  const optionsOf = async (number: number) => {
    // Read again on each call, as the choices in between change what is stored.
    const progress = progressByEpisode(await watched());
    const texts = lookupOrvyL10n('en');
    return episodeOptions(episodes()[number - 1]!, progress, texts).map(({ text }) => text);
  };
  const [mark, unmark] = ['Mark watched', 'Mark unwatched'];
  const season = ['Mark the season as watched', 'View sources'];
  expect(await optionsOf(1)).toEqual([mark, ...season]);
  expect(await choose('toggleWatched', 1)).toBe('S1 E1 marked as watched');
  expect(await optionsOf(1)).toEqual([unmark, ...season]);
  // The next one is laid ready at its start, where there is nothing to begin anew.
  const previous = 'Mark this and earlier episodes as watched';
  expect(await optionsOf(2)).toEqual([mark, previous, ...season]);
  // The same option as before: the record is completed by now, so this time the mark is taken
  // back.
  expect(await choose('toggleWatched', 1)).toBe('S1 E1 marked as unwatched');
  expect(await optionsOf(1)).toEqual([mark, ...season]);
});

test('the episode after one that is marked goes on with the same source', async () => {
  const progress = phone.app.read(playbackProgressRepositoryProvider);
  const source = { lastSourceId: 's1', lastSourceName: 'Salon' };
  const identity = { ...series, seasonNumber: 1, episodeNumber: 1 };
  // Episode 1 was left after one minute, with a source and a candidate remembered.
  const begun = { identity, snapshot, positionMs: 60_000, completed: false };
  await progress.saveProgress({ ...begun, ...source, lastCandidateId: 'row 1' });
  await choose('toggleWatched', 1);
  const next = await progress.findByIdentity({ ...identity, episodeNumber: 2 });
  // The source carries over to episode 2, but the candidate belonged to episode 1 and must not.
  expect(next).toMatchObject({ ...source, lastCandidateId: undefined });
});

test.each<[Exclude<EpisodeOption, 'sources'>, number, readonly number[]]>([
  ['toggleWatched', 1, [2]],
  ['previousWatched', 2, [3]],
  // The next one isn't out yet.
  ['toggleWatched', 3, []],
  ['previousWatched', 4, []],
])('without the film database, after "%s" of episode %i waits %j', async (option, number, next) => {
  // Requests to the film database are cut off, so the next episode can come only from the hint
  // that changeWatched makes out of the season's own list.
  world.backend.server.disturb(/tmdb/, { hangUp: true });
  await choose(option, number);
  // An unfinished record is the one that waits. For "previousWatched" of episode 4, episodes 1 to
  // 3 are marked and the next would be 4 itself, which isn't out, so none waits.
  const waiting = (await watched()).filter(({ completed }) => !completed);
  expect(waiting.map(({ identity }) => identity.episodeNumber)).toEqual(next);
});

test('what is kept in a season of old is unmarked there', async () => {
  await choose('toggleWatched', 6);
  const seen = async () => (await watched()).find(({ completed }) => completed);
  const record = (await seen())!;
  // The same episode as the film database now numbers it, in season 2, while its record was
  // written under season 1.
  const sixth = { ...episodes()[5]!, seasonNumber: 2 };
  const identity = { ...record.identity, seasonNumber: 2 };
  // keptSeason says where the record really lies. Without it the mark would be taken back in
  // season 2 and the stored one would remain.
  const progress = progressByEpisode([{ ...record, identity, keptSeason: 1 }]);
  const season = { series, snapshot, episodes: [sixth], progress };
  const texts = lookupOrvyL10n('en');
  const told = await changeWatched(phone.app, 'toggleWatched', sixth, season, texts);
  // People read the season the episode is listed in, not the one its record is kept in.
  expect(told).toBe('S2 E6 marked as unwatched');
  expect(await seen()).toBeUndefined();
});
