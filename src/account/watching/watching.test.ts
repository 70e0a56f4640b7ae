/*
 * Plays the part of a viewer with a player on one or more devices and checks what the app then
 * keeps, shows and sends. A test hands reports to the progress recorder, which writes to the
 * progress repository; the result is read back from the repository, from the continue watching and
 * favourite providers, or from the test backend's records. All tests share `world` and `tv`, which
 * are made anew before each one, and the helpers always work on the `tv` of that moment. What
 * travels between devices does so through `sync`, so a test that looks at a second device syncs
 * the sender first and the receiver after it.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import type { PlaybackEpisodeEntry } from '../../catalog/candidates/playback_episode_entry.ts';
import type { PlaybackProgress } from '../../catalog/playback/playback_progress.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { entryOf } from '../../catalog/search_index/testing/entries.ts';
import {
  seasonEpisodesProvider,
  seriesDetailsProvider,
} from '../../catalog/tmdb/tmdb_providers.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import type { OrvyLocale } from '../../core/texts/orvy_locale.ts';
import { Address } from '../../platform/address/address.ts';
import { homeContinueEntriesProvider } from '../../screens/home/data/home_lists.ts';
import { catalogRevisionProvider } from '../../sources/progress/catalog_revision.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { clearTitleProgressProvider } from '../../watch_state/change_progress.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { hasProgressProvider } from '../../watch_state/title_progress.ts';
import { isFavoriteProvider, toggleFavorite } from '../../watch_state/toggle_favorite.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from '../sync/testing/sync_world.ts';
import { continueWatchingProvider } from './continue_watching.ts';
import { markSeasonWatchedProvider } from './mark_season_watched.ts';
import { playbackProgressRecorderProvider } from './playback_progress_recorder.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;
/**
 * 45 minutes are 2700 seconds. The tests rest on where the credits begin: an episode of this
 * length is still open at 40:29 and seen at 40:30, which is nine tenths of it.
 */
const LENGTH = 45 * MINUTE;
/**
 * The content id names the whole series, although the media type is `episode`. One episode is told
 * from another only by the season and episode numbers that `episode` adds, so this bare identity
 * serves to list the records of all of them.
 */
const series = { provider: 'tmdb', mediaType: 'episode', contentId: `tv:${saltRoad.number}` };
const snapshot = { title: 'Salt Road', provider: 'tmdb', mediaType: 'tv' };

let world: SyncWorld;
let tv: SyncDevice;

beforeEach(async () => {
  world = await createSyncWorld();
  serveFilmDatabase(world.backend.server);
  tv = await world.startDevice();
});
afterEach(() => world.end());

const episode = (episodeNumber: number): ContentIdentity => ({
  ...series,
  seasonNumber: 1,
  episodeNumber,
});

/**
 * The id comes back as `lastCandidateId` once this row has become the next episode, so "row 4"
 * shows which entry was taken.
 */
function entry(episodeNumber: number): PlaybackEpisodeEntry {
  return {
    id: `row ${episodeNumber}`,
    title: 'SALT ROAD',
    mediaKind: 'episode',
    sourceId: 's1',
    sourceName: 'Salon',
    headers: {},
    protocol: 'progressive',
    identity: episode(episodeNumber),
    mediaInfo: snapshot,
  };
}

/**
 * The order of `following` is kept as it is given, and a test may give it unsorted. Without it the
 * request names no other episode, so the next one has to be found elsewhere.
 */
function requestFor(episodeNumber: number, following: readonly number[] = []): PlaybackRequest {
  return {
    url: Address.parse(`http://panel.test/${episodeNumber}.mkv`)!,
    title: 'Salt Road',
    isLive: false,
    protocol: 'progressive',
    headers: {},
    episodes: following.map(entry),
    identity: episode(episodeNumber),
    mediaInfo: snapshot,
    startHeld: false,
  };
}

/** What a player tells. */
function report(request: PlaybackRequest, position: number, more: Partial<PlaybackProgress> = {}) {
  // `more` is spread last, so it also wins when it sets `duration` to undefined: that is how a
  // test tells of a playback of unknown length.
  const told = { position, duration: LENGTH, completed: false, rewound: false, ...more };
  return tv.app.read(playbackProgressRecorderProvider).record(request, told);
}

/** "1x3 seen", or "1x4 0" for one that is at its first second. */
const written = ({ identity, completed, positionMs }: PlaybackProgressRecord): string =>
  `${identity.seasonNumber}x${identity.episodeNumber} ${completed ? 'seen' : positionMs / SECOND}`;

/** As the home shows it. */
function followInProgress(): () => readonly string[] {
  let shown: readonly string[] = [];
  // While the provider has no value yet, the list counts as empty instead of failing. The returned
  // function reads the variable anew at each call, so a test can poll it.
  const show = ({ value = [] }: { value?: readonly PlaybackProgressRecord[] }) =>
    void (shown = value.map(written));
  tv.app.listen(continueWatchingProvider, show, { immediate: true });
  return () => shown;
}

const progressIn = ({ app }: SyncDevice) => app.read(playbackProgressRepositoryProvider);

async function store(...records: PlaybackProgressRecord[]): Promise<void> {
  const scope = await progressIn(tv).currentScope();
  await progressIn(tv).store(scope!, records);
}

/**
 * Unlike the list on the home, this includes episodes that are seen. They are sorted as text,
 * which follows the episode order only while the numbers have one digit: "1x10" would come before
 * "1x2".
 */
const kept = async () => (await progressIn(tv).listForTitle(series)).map(written).toSorted();

test('an episode stands in continue watching until its credits, then the next one does', async () => {
  const shown = followInProgress();
  // The entries are out of order on purpose: 4 must be chosen as the lowest number after 3, and
  // not 6 for standing first.
  const request = requestFor(3, [6, 4]);
  // The backend counts in seconds, while the device keeps milliseconds.
  const atBackend = () =>
    world.backend.account.records.find('anna', {
      kind: 'progress',
      identity: {
        provider: 'tmdb',
        media_type: 'episode',
        content_id: series.contentId,
        season_number: 1,
        episode_number: 3,
      },
    })?.data;
  // Nine seconds are too short to leave a trace, while twelve are kept and reach the backend.
  await report(request, 9 * SECOND);
  expect(shown()).toEqual([]);
  await report(request, 12 * SECOND);
  await vi.waitFor(() => expect(atBackend()).toMatchObject({ position_seconds: 12 }));
  // This is 2429 seconds, one less than nine tenths of 2700, so the episode is still in progress.
  // The report of 2430 seconds below finishes it.
  await report(request, 40 * MINUTE + 29 * SECOND);
  await vi.waitFor(() => expect(shown()).toEqual(['1x3 2429']));
  const counts: number[] = [];
  // Listening begins only now, so the counts cover just the change from episode 3 to 4. A 0 among
  // them would mean that the old row had gone before the new one came.
  progressIn(tv).changes.listen(({ length }) => counts.push(length));
  await report(request, 40 * MINUTE + 30 * SECOND);
  await vi.waitFor(() => expect(shown()).toEqual(['1x4 0']));
  // The series stands there all the time.
  expect(counts).not.toContain(0);
  // The backend sends it back without its name.
  await tv.sync();
  // The candidate and the source name are checked after the sync because an answer that lacks them
  // must not wipe what this device knew.
  const [next] = tv.app.read(continueWatchingProvider).value ?? [];
  expect(next).toMatchObject({ lastCandidateId: 'row 4', lastSourceName: 'Salon', snapshot });
});

// Each row is a playback that was resumed at 20 minutes and then told that it had ended. In the
// last row the end comes at 21 of 45 minutes, far before the credits, and still counts, because it
// lies behind the place of resuming and the length is plausible.
test.each<[string, Partial<PlaybackProgress>, readonly string[]]>([
  ['of unknown length may only have broken off', { duration: undefined }, ['1x1 2400']],
  ['of a notice of some seconds is none', { duration: 20 * SECOND }, ['1x1 1200']],
  ['before the place where one was is none', { duration: 20 * MINUTE }, ['1x1 1200']],
  ['long before its time is one', { position: 21 * MINUTE }, ['1x1 seen', '1x2 0']],
])('an end %s', async (_what, told, expected) => {
  const resumePosition = 20 * MINUTE;
  const request = { ...requestFor(1, [2]), resumePosition };
  await report(request, resumePosition);
  // Without a `position` of its own, a row ends exactly at its duration: 20 seconds in the second,
  // 20 minutes in the third. With an unknown duration the place is 40 minutes, which is the 2400
  // expected.
  await report(request, told.duration ?? 40 * MINUTE, { completed: true, ...told });
  expect(await kept()).toEqual(expected);
});

// Some sources answer with a short clip in place of the episode. At 60 of 60 seconds it would
// count as finished, but the request's running time of 45 minutes gives it away, so the place
// stays at 40 seconds and no second episode appears.
test('a notice of a minute changes nothing of an episode that was begun, nor of the next', async () => {
  const request = { ...requestFor(1, [2]), runningTime: LENGTH };
  await report(request, 40 * SECOND);
  await report({ ...request, resumePosition: 40 * SECOND }, MINUTE, { duration: MINUTE });
  expect(await kept()).toEqual(['1x1 40']);
});

const versionIn = (language: string) => ({
  language,
  isSubtitled: false,
  sourceId: 's1',
  label: language,
});
const streamIn = (language: string, more: Partial<PlaybackRequest> = {}): PlaybackRequest => ({
  ...requestFor(1),
  url: Address.parse(`http://panel.test/${language}.mkv`)!,
  candidateId: language,
  version: versionIn(language),
  ...more,
});

test('people stay with what they chose by hand; of what started unasked its language is known once it was watched for a while', async () => {
  // Reports once at `from`, then at each place, and returns the candidate and language that are
  // remembered afterwards. `resumePosition` stays the same throughout, as it does for one
  // playback. All requests here are for episode 1, so the series has a single record.
  const watch = async (request: PlaybackRequest, from: number, ...places: readonly number[]) => {
    await report({ ...request, resumePosition: from }, from);
    for (const place of places) {
      // Twelve seconds pass between two reports, however far people skip.
      await tv.core.time.pass(12 * SECOND);
      await report({ ...request, resumePosition: from }, place);
    }
    const [record] = await progressIn(tv).listForTitle(series);
    return [record?.lastCandidateId, record?.lastVersion?.language];
  };
  // Gives places 12 seconds apart, the same step as the clock in `watch`, so all of it counts as
  // watched. From 20 to 25 these are 25 places, 20:12 up to 25:00.
  const minutes = (from: number, to: number) =>
    Array.from(
      { length: (to - from) * 5 },
      (_, index) => from * MINUTE + (index + 1) * 12 * SECOND,
    );
  await tv.app.read(seriesDetailsProvider({ id: series.contentId, idProvider: 'tmdb' }).future);
  // The jump from 0:12 to 20:00 counts for no more than the 12 seconds that passed. Even so little
  // sets the language while none is known, but no candidate, since nobody chose this stream.
  expect(await watch(streamIn('sq'), 0, 12 * SECOND, 20 * MINUTE)).toEqual([undefined, 'sq']);
  const [glance] = await progressIn(tv).listForTitle(series);
  expect(glance?.lastVersion).toMatchObject({ titleYear: String(saltRoad.year) });
  // Five minutes of watching let an unasked stream replace the language of another unasked one.
  // The single minute in the next call is not enough.
  expect(await watch(streamIn('de'), 20 * MINUTE, ...minutes(20, 25))).toEqual([undefined, 'de']);
  expect(await watch(streamIn('sq'), 25 * MINUTE, ...minutes(25, 26))).toEqual([undefined, 'de']);
  const chosen = streamIn('en', { isChosen: true });
  // A choice by hand counts only once some of it was watched: the report at the starting place
  // alone changes nothing, and twelve seconds more settle both candidate and language.
  expect(await watch(chosen, 26 * MINUTE)).toEqual([undefined, 'de']);
  expect(await watch(chosen, 26 * MINUTE, 26 * MINUTE + 12 * SECOND)).toEqual(['en', 'en']);
  // Six minutes would be enough against a language that came unasked, but not against one that was
  // chosen by hand.
  expect(await watch(streamIn('sq'), 27 * MINUTE, ...minutes(27, 33))).toEqual(['en', 'en']);
  // A doubtful choice has to last longer than a plain one. Here the place moves by 24 seconds
  // while 12 pass, which is too little, though 12 were enough for "en". The full minute from 34 to
  // 35 further down makes it count.
  const mistake = streamIn('it', { isChosen: true, isDoubtful: true });
  expect(await watch(mistake, 33 * MINUTE, 33.4 * MINUTE)).toEqual(['en', 'en']);
  const brokenOff = { duration: undefined, completed: true };
  await report(streamIn('sq', { resumePosition: 34 * MINUTE }), 34 * MINUTE, brokenOff);
  // The backend knows nothing of versions, and sends back what it was told.
  await tv.sync();
  const [record] = await progressIn(tv).listForTitle(series);
  const lastVersion = { ...versionIn('en'), chosen: 'here', titleYear: String(saltRoad.year) };
  expect(record).toMatchObject({ lastCandidateId: 'en', lastVersion });
  expect(await watch(mistake, 34 * MINUTE, ...minutes(34, 35))).toEqual(['it', 'it']);

  // Of a choice that can't be played its language lasts, but one that could be comes back.
  const instead = { isChosen: true, isStopgap: true };
  // This stream has another candidate id but the language already remembered, so the candidate
  // "it" stays and can be offered again. The Spanish one after it differs in language and
  // therefore replaces both.
  const italian = { ...instead, version: { ...versionIn('it'), label: 'other' } };
  expect(await watch(streamIn('other', italian), 36 * MINUTE, 36.2 * MINUTE)).toEqual(['it', 'it']);
  expect(await watch(streamIn('es', instead), 37 * MINUTE, 37.2 * MINUTE)).toEqual(['es', 'es']);
  const [last] = await progressIn(tv).listForTitle(series);
  expect(last?.lastVersion).toMatchObject({ chosen: 'elsewhere' });
});

test('a place is kept also while the index of the sources is busy', async () => {
  await store(progressOf('', { identity: episode(1), positionMs: MINUTE, lastCandidateId: 'en' }));
  const index = tv.app.read(searchIndexRepositoryProvider);
  // The lookup never answers, so the report can finish only if the recorder stops waiting for it.
  // One second on the clock has to be enough for that; otherwise `await reported` would hang.
  const lookup = vi.spyOn(index, 'entryById').mockReturnValue(new Promise(() => undefined));
  const reported = report({ ...streamIn('de'), identity: episode(2) }, 6 * MINUTE);
  await vi.waitFor(() => expect(lookup).toHaveBeenCalled());
  await tv.core.time.pass(SECOND);
  await reported;
  expect(await progressIn(tv).findByIdentity(episode(2))).toMatchObject({ positionMs: 6 * MINUTE });
});

test('credits are no second end, and each profile has its own', async () => {
  const request = requestFor(1, [2]);
  await report(request, LENGTH);
  // Moves the next episode on to one minute. If the second report of the end were handled like the
  // first, it would be set back to 0. `stored &&` leaves a missing record missing.
  await progressIn(tv).change(episode(2), (stored) => stored && { ...stored, positionMs: MINUTE });
  await report(request, LENGTH, { completed: true });
  expect(await kept()).toEqual(['1x1 seen', '1x2 60']);
  await tv.openProfile('ben');
  // The very same request ends again under another profile and must count there, so what has
  // already ended may not be remembered for the whole app.
  await report(request, LENGTH);
  expect(await kept()).toEqual(['1x1 seen', '1x2 0']);
});

// The request lists no further episodes. In the first row the next one comes from the film
// database; in the second, episode 5 was begun for 20 milliseconds, shown as 0.02, and so no 1x2
// is put before it.
test.each<[string, Partial<PlaybackProgressRecord>[], readonly string[]]>([
  ['the film database knows the next one', [], ['1x1 seen', '1x2 0']],
  ['an episode further on was begun', [{ positionMs: 20 }], ['1x1 seen', '1x5 0.02']],
])('an episode is seen whose source has no other: %s', async (_name, further, expected) => {
  await store(...further.map((record) => progressOf('', { identity: episode(5), ...record })));
  await report(requestFor(1), LENGTH);
  expect(await kept()).toEqual(expected);
});

test('whoever has seen two episodes in one goes on behind them', async () => {
  // The identity names episode 1 alone; only the label tells that the file holds two. Both become
  // seen at the end, and the next is counted from the second.
  const version = { ...versionIn('en'), seriesId: 1, label: 'Salt Road S01E01-E02' };
  await report({ ...requestFor(1), version }, 20 * MINUTE);
  await report({ ...requestFor(1), version }, LENGTH);
  expect(await kept()).toEqual(['1x1 seen', '1x2 seen', '1x3 0']);
});

test('while the film database is away, no episode is made up', async () => {
  // With every answer gone, nothing tells whether there is a second episode, so the seen one
  // stands alone.
  world.backend.server.disturb(/tmdb/, { hangUp: true });
  await report(requestFor(1), LENGTH);
  expect(await kept()).toEqual(['1x1 seen']);
});

// Season 1 has three episodes, so after the third the next is 2x1. The last row takes the request
// but never answers it, which differs from a broken connection in that nothing fails by itself.
test.each<[number, string, Trouble]>([
  [2, '1x3 0', { hangUp: true }],
  [3, '2x1 0', { hangUp: true }],
  [2, '1x3 0', { takenAfter: new Promise(() => undefined) }],
])(
  'of a series that a page has shown, after episode %i waits %s also then: %j',
  async (seen, next, trouble) => {
    const page = { id: series.contentId, idProvider: 'tmdb' };
    await tv.app.read(seriesDetailsProvider(page).future);
    await tv.app.read(seasonEpisodesProvider({ ...page, seasonNumber: 1 }).future);
    // An hour lies between the page and the end of the episode: what the page has read must still
    // serve at that age when no new answer comes.
    await tv.core.time.pass(60 * MINUTE);
    world.backend.server.disturb(/tmdb/, trouble);
    const reported = report(requestFor(seen), LENGTH);
    await vi.waitFor(async () => {
      // The clock has to move within the loop, since the recorder may be waiting for an answer
      // that never comes. Each attempt gives it one more second.
      await tv.core.time.pass(SECOND);
      expect(await kept()).toEqual([`1x${seen} seen`, next]);
    });
    await reported;
  },
);

test('of a series whose seasons nobody knows the next episode is gone on with', async () => {
  const { server } = world.backend;
  // The series itself is found, but its answer has no seasons, and the season's own request fails.
  // The next number is then simply taken, unlike when the film database can't be reached at all.
  server.disturb(/^\/tmdb\/tv\/\d+$/, { answer: jsonAnswer({ name: 'Salt Road' }) });
  server.disturb(/\/season\//, { hangUp: true });
  await report(requestFor(1), LENGTH);
  expect(await kept()).toEqual(['1x1 seen', '1x2 0']);
});

test('what waited untouched before the episode that was seen is gone', async () => {
  // Episode 1 was never begun and vanishes when 3 is seen. Episode 2 has a place at four minutes,
  // and that is kept although it lies before the seen one.
  await store(
    progressOf('', { identity: episode(1) }),
    progressOf('', { identity: episode(2), positionMs: 4 * MINUTE }),
  );
  await report(requestFor(3, [4]), LENGTH);
  expect(await kept()).toEqual(['1x2 240', '1x3 seen', '1x4 0']);
});

test('a whole season is marked, and what was seen before is not counted', async () => {
  await store(progressOf('', { identity: episode(2), completed: true }));
  // The order is mixed, so marking can't depend on sorted input. Episode 2 is already seen, so the
  // first call counts two and the repeated one none, and only one next episode is left waiting.
  const episodes = [3, 1, 2].map((number) => ({ identity: episode(number), durationMs: LENGTH }));
  const mark = () => tv.app.read(markSeasonWatchedProvider).call({ episodes, snapshot });
  expect([await mark(), await mark()]).toEqual([2, 0]);
  expect(await kept()).toEqual(['1x1 seen', '1x2 seen', '1x3 seen', '2x1 0']);
});

test('a film that is forgotten and watched anew without a network begins anew everywhere', async () => {
  const film = { provider: 'tmdb', mediaType: 'movie', contentId: `movie:${films[0]!.number}` };
  const request = { ...requestFor(1), identity: film };
  const has = () => tv.app.read(hasProgressProvider(film).future);
  await report(request, 20 * MINUTE);
  await tv.sync();
  expect(await has()).toBe(true);

  // The pattern matches every path, so the device is cut off until the returned function is
  // called. Clearing and watching anew both happen in between and go out with the next sync.
  const reconnect = world.backend.server.disturb(/./, { hangUp: true });
  await tv.app.read(clearTitleProgressProvider).call(film);
  expect(await has()).toBe(false);
  await report(request, 12 * SECOND);
  reconnect();
  await tv.sync();
  const phone = await world.startDevice();
  await phone.sync();
  for (const device of [tv, phone]) {
    // Twelve seconds must win on both devices. With 1,200,000 the old place would have come back,
    // and without a record the clearing would have swallowed what was watched after it.
    expect(await progressIn(device).findByIdentity(film)).toMatchObject({ positionMs: 12_000 });
  }
});

test('what was left in its credits is finished once for each profile in a run of the app', async () => {
  // Both are left at minute 44, but only the first is stored here with its length of 45 minutes,
  // so only that one is finished as lying in its credits.
  const leave = () =>
    store(
      progressOf('1', { positionMs: LENGTH - MINUTE, durationMs: LENGTH }),
      progressOf('2', { positionMs: LENGTH - MINUTE }),
    );
  const inProgress = async () =>
    (await progressIn(tv).listInProgress()).map(({ identity }) => identity.contentId).toSorted();
  await leave();
  const stop = tv.app.listen(continueWatchingProvider, () => undefined);
  await vi.waitFor(async () => expect(await inProgress()).toEqual(['2']));
  stop();
  // Or the backend's answer ends it once more.
  await tv.sync();
  // Puts the first film back into its credits. It has been finished once in this run, so listening
  // again must leave it where people put it.
  await leave();
  followInProgress();
  // Waits until the provider has its value, so that a second finishing would have had its chance
  // before the check.
  await tv.app.read(continueWatchingProvider).future;
  expect(await inProgress()).toEqual(['1', '2']);
});

test('the film database tells how titles look that other devices watched', async () => {
  const { account, server } = world.backend;
  const watched = [
    ...films.map(({ number }) => ({ media_type: 'movie', content_id: `movie:${number}` })),
    ...[1, 2, 3].map((number) => ({
      media_type: 'episode',
      content_id: series.contentId,
      season_number: 1,
      episode_number: number,
    })),
  ];
  // Each title is stamped one hour after the one before it. The list shows the newest first, so
  // the three episodes lead and the films follow in reverse.
  for (const [index, title] of watched.entries()) {
    account.records.put('anna', {
      kind: 'progress',
      identity: { provider: 'tmdb', ...title },
      data: { position_seconds: 600 },
      updatedAt: new Date(Date.UTC(2026, 11, 1, index)).toISOString(),
    });
  }
  const titles = () =>
    (tv.app.read(continueWatchingProvider).value ?? []).map((row) => row.snapshot.title);
  followInProgress();
  await tv.sync();
  const english = films.map(({ title }) => title);
  const inOrder = [saltRoad.title, saltRoad.title, saltRoad.title, ...english.toReversed()];
  await vi.waitFor(() => expect(titles()).toEqual(inOrder));
  await tv.sync();
  // The count covers both syncs, so the second must not ask again for names already found. The
  // three episodes share one content id and with it one path.
  expect(server.requestsTo(/^\/tmdb\/(movie|tv)\/\d+$/)).toHaveLength(5);
});

test('titles that were begun or marked get their names in the language that is chosen later', async () => {
  const [film] = films;
  const identity = { provider: 'tmdb', media_type: 'movie', content_id: `movie:${film!.number}` };
  const { records } = world.backend.account;
  records.put('anna', { kind: 'progress', identity, data: { position_seconds: 600 } });
  records.put('anna', { kind: 'favorite', identity, data: {} });
  followInProgress();
  tv.app.listen(favoriteRecordsProvider, () => undefined);
  await tv.sync();
  const titles = () => [
    tv.app.read(continueWatchingProvider).value?.[0]?.snapshot.title,
    tv.app.read(favoriteRecordsProvider).value?.[0]?.snapshot.title,
  ];
  const speak = (localeOverride: OrvyLocale) =>
    tv.app.read(appSettingsProvider.notifier).save({ localeOverride });
  await vi.waitFor(() => expect(titles()).toEqual([film!.title, film!.title]));
  // Switching there and back checks both directions: the language kept for the profile has to
  // follow each change, or the return to English would look like no change.
  await speak('fr');
  await vi.waitFor(() => expect(titles()).toEqual([film!.frenchTitle, film!.frenchTitle]));
  await speak('en');
  await vi.waitFor(() => expect(titles()).toEqual([film!.title, film!.title]));
});

test.each([
  ['that only a playlist has', 'local', 'local:s1_http://panel.test/anna/secret/7.mkv'],
  ['that the film database no longer has', 'tmdb', 'movie:999'],
])('a film %s gets its name once this device has read the source', async (_, provider, id) => {
  // The same entry fits both rows: the first record carries its id behind "local:", the second its
  // film database number.
  const film = entryOf('Holiday in Lorn', {
    id: 's1_http://panel.test/anna/secret/7.mkv',
    tmdbId: '999',
  });
  await tv.app.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1'));
  world.backend.account.records.put('anna', {
    kind: 'progress',
    identity: { provider, media_type: 'movie', content_id: id },
    data: { position_seconds: 600 },
  });
  const titles = () => tv.app.read(homeContinueEntriesProvider).map(({ shown }) => shown.title);
  followInProgress();
  await tv.sync();
  await vi.waitFor(() => expect(tv.app.read(continueWatchingProvider).value).toHaveLength(1));
  // The record is there but has no name yet, so the home leaves it out rather than show a nameless
  // row.
  expect(titles()).toEqual([]);
  await tv.app.read(searchIndexRepositoryProvider).writeEntries([film]);
  // The revision is raised after the entries are written, so whoever looks again because of it
  // already finds them. The name comes from the index alone, with no request to the source.
  tv.app.read(catalogRevisionProvider.notifier).increment();
  await vi.waitFor(() => expect(titles()).toEqual(['Holiday in Lorn']));
  expect(world.backend.server.requestsTo(/panel/)).toEqual([]);
});

test('a film that the film database no longer has keeps its name and picture in another language', async () => {
  const known = { ...snapshot, mediaType: 'movie', title: 'Holiday in Lorn', poster: '/lorn.jpg' };
  const film = { provider: 'tmdb', mediaType: 'movie', contentId: 'movie:999' };
  await tv.app.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1'));
  // The index offers a poorer name under the same number. It must not replace the name and picture
  // that are already kept.
  const offered = entryOf('FR - HOLIDAY LORN 4K', { tmdbId: '999' });
  await tv.app.read(searchIndexRepositoryProvider).writeEntries([offered]);
  const other = { ...film, contentId: `movie:${films[0]!.number}` };
  for (const title of [other, film]) await toggleFavorite(tv.app, title, known);
  await store(progressOf(film.contentId, { positionMs: MINUTE, snapshot: known }));
  followInProgress();
  tv.app.listen(favoriteRecordsProvider, () => undefined);
  await tv.app.read(appSettingsProvider.notifier).save({ localeOverride: 'fr' });
  const favorites = () => tv.app.read(favoriteRecordsProvider).value ?? [];
  const shown = (id: string) => favorites().find(({ contentId }) => contentId === id)?.snapshot;
  // The other film is the signal: once its name is French, the renewal has run, and the checks
  // after it say something about the film that could not be looked up.
  await vi.waitFor(() => expect(shown(other.contentId)?.title).toBe(films[0]!.frenchTitle));
  expect(shown(film.contentId)).toMatchObject(known);
  expect(tv.app.read(continueWatchingProvider).value?.[0]?.snapshot).toMatchObject(known);
});

test('a favourite is one on every device of the profile, with its picture', async () => {
  const key = { provider: 'tmdb', mediaType: 'movie', contentId: `movie:${films[0]!.number}` };
  const phone = await world.startDevice();
  const hears = (device: SyncDevice, expected: boolean) =>
    vi.waitFor(() => expect(device.app.read(isFavoriteProvider(key))).toBe(expected));
  for (const device of [tv, phone]) device.app.listen(isFavoriteProvider(key), () => undefined);
  // No poster is given here, so the one that the phone shows later must have been looked up.
  await toggleFavorite(tv.app, key, { title: '', provider: 'tmdb', mediaType: 'movie' });
  await hears(tv, true);
  await tv.sync();
  await phone.sync();
  await hears(phone, true);
  await vi.waitFor(() =>
    expect(phone.app.read(favoriteRecordsProvider).value?.[0]?.snapshot).toMatchObject({
      title: films[0]!.title,
      poster: expect.any(String) as string,
    }),
  );
  // The same device must now say no: a favourite belongs to the profile and not to the account or
  // the device.
  await phone.openProfile('ben');
  await hears(phone, false);
});
