/*
 * Plays the episodes next to a present one in a simulated world of playlists, addons, film
 * database and clock, and checks which stream, identity and version come out. A test fills the
 * sources, stores what the viewer played before where that matters, and builds the present
 * request. Longer runs feed an answer back in as the next present request, because traits such as
 * isStopgap and isChosen travel with it. The world is made anew before each test, and its clock
 * moves when a test lets time pass.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { saltRoad } from '../../../test/world/titles.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { overrideValue } from '../../platform/providers/providers.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { presentStreamProvider } from '../playback/present_stream.ts';
import { failedStreamsProvider } from '../ranking/failed_streams.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { seasonEpisodesProvider } from '../tmdb/tmdb_providers.ts';
import { EpisodeCandidateCache, episodeCandidateCacheProvider } from './episode_candidate_cache.ts';
import { lookupEpisodeMetadata } from './episode_lookup.ts';
import { startsAsStopgap } from './episode_version.ts';
import { playNextEpisode, playPreviousEpisode, resolveNextEpisodeFor } from './resolve_episode.ts';

const anna = { accountId: 'anna', profileId: 'kids' };
const series = { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' };

let world: StreamsWorld;
beforeEach(async () => {
  // The session's scope is fixed to the same account and profile under which the tests store
  // progress, so that what they store counts as this viewer's past.
  world = await createStreamsWorld([overrideValue(userScopeReaderProvider, async () => anna)]);
  // The film database tells dates by the real clock.
  await world.time.pass(Date.now() - world.time.now.getTime());
});
afterEach(() => world.end());

/**
 * The mediaType is that of an episode although the contentId names the whole series; season and
 * episode number tell the place in it. Comparisons with toEqual therefore check the series as well
 * as the place.
 */
const identityOf = (seasonNumber: number, episodeNumber: number) => ({
  provider: 'tmdb',
  mediaType: 'episode',
  contentId: `tv:${saltRoad.number}`,
  seasonNumber,
  episodeNumber,
});

/**
 * Neither isChosen nor isStopgap is passed here, so tests spread them over the result. They steer
 * rankAround: isChosen makes the playing stream itself the viewer's choice, and isStopgap keeps
 * its version from counting as the usual one.
 */
const playing = (season: number, episode: number, candidate = candidateOf('now')) =>
  PlaybackRequest.withContext(PlaybackRequest.fromCandidate(candidate), {
    identity: identityOf(season, episode),
    candidateId: candidate.id,
    mediaInfo: series,
  });

test('the next episode goes on in the same language and source, where it was left', async () => {
  const titles = ['Salt Road S01E02 VF', 'Salt Road S01E02 VOSTFR', 'Salt Road S01E02 1080p'];
  await world.addTitles('s1', titles);
  await world.addTitles('s2', titles);
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  // The position is stored under the second episode, not the one that plays, and has to come back
  // as the resumePosition of the next request.
  const left = progressOf('', { identity: identityOf(1, 2), positionMs: 90_000 });
  await progress.store(anna, [left]);

  // Both sources hold the same three titles, so the language alone can't settle it: the present
  // source has to tip the balance towards s2.
  const french = candidateOf('now', { language: 'fr', sourceId: 's2' });
  const next = await playNextEpisode(world.providers, playing(1, 1, french));
  expect(next).toMatchObject({
    title: 'Salt Road',
    sourceId: 's2',
    languageHint: 'fr',
    identity: identityOf(1, 2),
    resumePosition: 90_000,
    runningTime: 43 * 60_000,
    mediaInfo: series,
    episodeTitle: 'The Second Tide',
    episodeStillUrl: expect.stringContaining('/t/p/w780/still_') as string,
  });
  // Two sources with three titles each give six streams. One of them plays, which leaves five to
  // turn to, and the first of those is from the present source again.
  const prepared = world.providers.read(episodeCandidateCacheProvider).take(next!);
  expect(prepared?.others).toHaveLength(5);
  expect(prepared?.others[0]).toMatchObject({ sourceId: 's2' });
});

test('whoever plays an episode knows what its page shows of the season, for a quarter of an hour', async () => {
  const season = { id: `tv:${saltRoad.number}`, idProvider: 'tmdb', seasonNumber: 1 };
  const asked = () => world.filmDatabase.requestsTo(`/tmdb/tv/${saltRoad.number}/season/1`).length;
  const nameOf = async () => (await lookupEpisodeMetadata(world.providers, identityOf(1, 2)))?.name;
  // Loads the season as a page would, before anything looks the episode up; the lookup below has
  // to share this answer instead of sending its own request.
  await world.providers.read(seasonEpisodesProvider(season).future);
  // A quarter of an hour is 900 seconds. At 899 the kept answer still serves, so the count of
  // requests stays at one.
  await world.time.pass(899_000);
  expect(await nameOf()).toBe('The Second Tide');
  expect(asked()).toBe(1);
  // Now 901 seconds have gone by, so the same question reaches the film database a second time,
  // with the same name as its answer.
  await world.time.pass(2000);
  expect(await nameOf()).toBe('The Second Tide');
  expect(asked()).toBe(2);
});

// A row tells the tags that the first and third episodes have, the tag chosen by hand if there is
// one, and the tag in which the third is expected.
test.each([
  ['the viewer hears', ['EN', 'FR'], undefined, 'EN'],
  ['was chosen by hand', ['EN', 'FR'], 'FR', 'FR'],
  ['has been there all the time', ['FR'], undefined, 'FR'],
  ['it was begun in, where none is in their own language', ['DE', 'FR'], undefined, 'DE'],
])(
  'after an episode that is only there otherwise the series goes on in the version that %s',
  async (_, versions, chosen, expected) => {
    // The gap is the one version in which the second episode exists. In the first row the series
    // begins in EN and the gap is FR; where FR was chosen, the gap is EN. In the row with FR
    // alone, both are FR, so nothing changes on the way.
    const [first = '', gap] = chosen ? [chosen, 'EN'] : [versions[0], 'FR'];
    const inAll = (code: string) => versions.map((tag) => `${tag} - Salt Road ${code}`);
    const titles = [...inAll('S01E01'), `${gap} - Salt Road S01E02`, ...inAll('S01E03')];
    await world.addTitles('s1', titles);
    const index = world.providers.read(searchIndexRepositoryProvider);
    const entries = await index.entriesForSources(['s1'], { limit: 9 });
    // Requests are compared by the title of their row in the index, since the title of a request
    // is that of the series and doesn't show the version.
    const labelOf = (request?: PlaybackRequest) =>
      entries.find(({ id }) => id === request?.candidateId)?.title;
    // The present stream needs the id of a real row, so that its title can be looked up in the
    // index.
    const { id } = entries.find(({ title }) => title === `${first} - Salt Road S01E01`)!;
    const begun = candidateOf(id, { language: first.toLowerCase(), sourceId: 's1' });
    const progress = world.providers.read(playbackProgressRepositoryProvider);
    // Progress can remember a stream in two ways, and both are tried: by the id of its candidate
    // for a choice by hand, and otherwise by the version itself.
    const stream = chosen
      ? { lastCandidateId: id }
      : { lastVersion: { ...StreamCandidate.version(begun), keptAt: 1 } };
    await progress.store(anna, [progressOf('', { identity: identityOf(1, 1), ...stream })]);

    const present = { ...playing(1, 1, begun), isChosen: chosen !== undefined };
    const second = await playNextEpisode(world.providers, present);
    expect(labelOf(second)).toBe(`${gap} - Salt Road S01E02`);
    // In the first row the second episode is French for want of English, which makes it a stopgap.
    // Its version then doesn't count as usual, so rankAround ranks once more around the remembered
    // version and English returns. In the last row neither order is in the viewer's language, and
    // the version begun in, DE, decides.
    const third = await playNextEpisode(world.providers, second!);
    expect(labelOf(third)).toBe(`${expected} - Salt Road S01E03`);
  },
);

// With no language told and nothing remembered, startsAsStopgap compares the version with itself,
// so it is usual and no stopgap. Once English is remembered, a stream without a language no longer
// speaks alike, and it isn't known to be heard in the wanted language either. A stream that tells
// French is never usual in this sense, as that needs an empty language.
test.each([
  ['tells no language', undefined, undefined, false],
  ["tells none, after others in the viewer's", undefined, 'en', true],
  ['tells another language', 'fr', undefined, true],
])(
  'whether the next one may come in a better version than an episode that %s',
  async (_, language, before, isStopgap) => {
    const progress = world.providers.read(playbackProgressRepositoryProvider);
    const version = before && StreamCandidate.version(candidateOf('', { language: before }));
    // Without a language from before, the record is still stored but has no lastVersion, which
    // differs from a remembered version that tells no language.
    const lastVersion = version ? { ...version, keptAt: 1 } : undefined;
    await progress.store(anna, [progressOf('', { identity: identityOf(1, 1), lastVersion })]);
    const second = candidateOf('row 2', { language });
    const starts = startsAsStopgap(world.providers, identityOf(1, 2), second);
    expect(await starts).toBe(isStopgap);

    // The third episode exists in the same version as the second, so there is nothing better to
    // change to and the flag must come out as it went in.
    const tag = language ? 'FR - ' : '';
    await world.addTitles('s1', [`${tag}Salt Road S01E03`]);
    const third = await playNextEpisode(world.providers, { ...playing(1, 2, second), isStopgap });
    expect(third).toMatchObject({ identity: identityOf(1, 3), isStopgap });
  },
);

// Both sources have the next episode in German, and s2 has it in 4K. As the present one is a
// stopgap, going on alike doesn't count as usual, and German isn't wanted either. Among the
// fallbacks the order made around the present stream is tried first, which keeps s1 despite the
// lower picture.
test("a series that isn't there in the viewer's language goes on from its source", async () => {
  await world.addTitles('s1', ['DE - Salt Road S01E02 720p']);
  await world.addTitles('s2', ['DE - Salt Road S01E02 4K']);
  const german = candidateOf('now', { language: 'de', sourceId: 's1' });
  const lastVersion = { ...StreamCandidate.version(german), keptAt: 1 };
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  await progress.store(anna, [progressOf('', { identity: identityOf(1, 1), lastVersion })]);
  const present = { ...playing(1, 1, german), isStopgap: true };
  expect(await playNextEpisode(world.providers, present)).toMatchObject({ sourceId: 's1' });
});

// The third and fourth columns are the next episode in s1 and in s2. After DE neither PL nor EN is
// as begun, so the order ranked anew decides for s2. After French with subtitles, the dubbed one
// doesn't speak alike but shares the language, which the last search in rankAround accepts. For
// "Salt Road Files" the match isn't sure by title, so the order around the present stream is kept,
// and with it the series.
test.each([
  ['is in English, not Polish', 'DE - Salt Road', 'PL - Salt Road', 'EN - Salt Road', 's2'],
  ['stays French, be it dubbed', 'FR - Salt Road VOSTFR', 'FR - Salt Road', 'Salt Road', 's1'],
  ['is of its series', 'FR - Salt Road Files', 'PL - Salt Road Files', 'EN - Salt Road', 's1'],
])(
  "an episode that is there neither in the viewer's language nor as the one before %s",
  async (_, before, own, other, expected) => {
    // Italian is in none of the titles, so no candidate can be the wanted one by its language and
    // each row has to go through the fallbacks.
    await world.providers
      .read(appSettingsProvider.notifier)
      .save({ preferredAudioLanguageCode: 'it' });
    await world.addTitles('s1', [`${before} S01E01`, `${own} S01E02`]);
    await world.addTitles('s2', [`${other} S01E02`]);
    const index = world.providers.read(searchIndexRepositoryProvider);
    const entries = await index.entriesForSources(['s1'], { limit: 9 });
    // The id leads back to the title of the first episode, which the row with "Salt Road Files"
    // needs in order to stay with its own series.
    const { id } = entries.find(({ title }) => title === `${before} S01E01`)!;
    // The tag's two letters give the language, "FR" becoming "fr", and the ending VOSTFR tells
    // subtitles; both are set by hand here because candidateOf is given no label.
    const language = before.slice(0, 2).toLowerCase();
    const isSubtitled = before.endsWith('VOSTFR');
    const present = playing(1, 1, candidateOf(id, { language, isSubtitled, sourceId: 's1' }));
    expect((await playNextEpisode(world.providers, present))?.sourceId).toBe(expected);
  },
);

test('whoever skips through a series stays in the version that they chose', async () => {
  const codes = ['S01E01', 'S01E02', 'S01E03', 'S02E01'];
  const titles = codes.flatMap((code) => [`EN - Salt Road ${code}`, `FR - Salt Road ${code}`]);
  await world.addTitles('s1', titles);
  const french = candidateOf('now', { language: 'fr', sourceId: 's1' });
  // No progress is stored in this test: isChosen alone makes the French stream the viewer's
  // choice, and it has to be handed on from one request to the next.
  let present: PlaybackRequest = { ...playing(1, 1, french), isChosen: true };
  // Goes through S01E02 and S01E03 and ends with S02E01, so the change of season is checked as
  // well. Every step offers English beside French.
  while (present.identity?.seasonNumber === 1) {
    present = (await playNextEpisode(world.providers, present))!;
    expect(present.languageHint).toBe('fr');
  }
});

test('a version whose episodes fail is left at the second one, and who chooses it again goes on in it', async () => {
  const codes = ['S01E01', 'S01E02', 'S01E03', 'S02E01'];
  // Two sources have the series in French, s3 under its French name, and one has it in English. So
  // when s1 is given up there is still a French stream to go to.
  const names = { s1: 'FR - Salt Road', s2: 'EN - Salt Road', s3: 'FR - La route du sel' };
  for (const [id, name] of Object.entries(names)) {
    await world.addTitles(
      id,
      codes.map((code) => `${name} ${code}`),
    );
  }
  // French has to be the wanted language, because the stream that steps in after each failure is
  // English and the series shouldn't follow it to s2.
  await world.providers
    .read(appSettingsProvider.notifier)
    .save({ preferredAudioLanguageCode: 'fr' });
  // What plays is announced before the next episode is asked for, in the order in which it happens
  // in playback.
  const goOn = async (present: PlaybackRequest) => {
    world.providers.read(presentStreamProvider.notifier).changeTo(present);
    return (await playNextEpisode(world.providers, present))!;
  };
  // Nothing plays for long enough to be remembered.
  const failing = (present: PlaybackRequest, episode: number) => {
    // The same episode goes on in English from s2, and insteadOf ties it to the request that
    // failed and to the reason. Without that tie the next step would see a plain English stream
    // and nothing of the failure.
    const english = candidateOf('now', { language: 'en', sourceId: 's2' });
    return PlaybackRequest.insteadOf(present, playing(1, episode, english), 'unreachable');
  };
  // The first comes without a failure. After one failure s1 is still tried for the third episode;
  // after the second one it is left, and the fourth comes from s3, which is French too.
  const second = await goOn(playing(1, 1));
  const third = await goOn(failing(second, 2));
  const fourth = await goOn(failing(third, 3));
  expect([second, third, fourth].map(({ sourceId }) => sourceId)).toEqual(['s1', 's1', 's3']);

  // Up to here no stream was noted as playing. Noting the fourth comes before the last step, which
  // then has to get past failures that are known.
  await world.providers.read(failedStreamsProvider.notifier).notePlaying(fourth);
  // The third is from s1, whose episodes failed. As the present stream its own failures are left
  // out by withoutFailuresOf, so the series goes on there and not in s3.
  expect(await goOn({ ...third, isChosen: true })).toMatchObject({ sourceId: 's1' });
});

test('after a silent panel the series goes on in the other one, and in the first for those who go back to it', async () => {
  const titles = ['S01E01', 'S01E02', 'S01E03'].map((code) => `EN - Salt Road ${code}`);
  for (const id of ['s1', 's2']) await world.addTitles(id, titles);
  // Two requests for the same episode in the same language, which differ in their source and id;
  // so a change of source can only come from the failure.
  const [silent, other] = ['s1', 's2'].map((sourceId) =>
    playing(1, 1, candidateOf(`${sourceId} 1`, { language: 'en', sourceId })),
  );
  const instead = PlaybackRequest.insteadOf(silent!, other!, 'silent');
  // The failure of s1 is recorded through the request that took its place, once that one plays.
  await world.providers.read(failedStreamsProvider.notifier).notePlaying(instead);
  const second = await playNextEpisode(world.providers, instead);
  // Asked twice, since the first answer no longer is the request that replaced the silent one: s2
  // has to hold for the episodes after it, too.
  expect(second).toMatchObject({ sourceId: 's2' });
  expect(await playNextEpisode(world.providers, second!)).toMatchObject({ sourceId: 's2' });
  // This is the silent request itself, now chosen by hand. rankAround takes the failures of the
  // present stream out before it ranks, so s1 isn't put behind s2.
  const again = { ...silent!, isChosen: true };
  expect(await playNextEpisode(world.providers, again)).toMatchObject({ sourceId: 's1' });
});

test('a version that a playlist lacks for once comes from another source', async () => {
  // In s1 the second episode is there in English only, while s2 has it in French and nothing else.
  const titles = ['EN - Salt Road S01E01', 'FR - Salt Road S01E01', 'EN - Salt Road S01E02'];
  await world.addTitles('s1', titles);
  await world.addTitles('s2', ['FR - Salt Road S01E02']);
  const index = world.providers.read(searchIndexRepositoryProvider);
  const entries = await index.entriesForSources(['s1'], { limit: 9 });
  const { id } = entries.find(({ title }) => title === titles[1])!;
  // Language and source pull apart here: staying in s1 would mean English. The chosen language
  // counts for more, and isChosen stays set on the request although the source has changed.
  const begun = playing(1, 1, candidateOf(id, { language: 'fr', sourceId: 's1' }));
  const next = await playNextEpisode(world.providers, { ...begun, isChosen: true });
  expect(next).toMatchObject({ sourceId: 's2', languageHint: 'fr', isChosen: true });
});

test('where an episode is nowhere the series goes on with the next one that its source lists', async () => {
  await world.addTitles('s1', ['Salt Road S01E01', 'Salt Road S01E03']);
  // nextListedEpisode refuses this entry, because 3 isn't the number right after 1. It may serve
  // only when the second episode has been looked for and found nowhere.
  const third = { ...candidateOf('row 3'), seasonNumber: 1, episodeNumber: 3 };
  const present = { ...playing(1, 1), episodes: [third] };
  const next = await playNextEpisode(world.providers, present);
  expect(next?.identity).toEqual(identityOf(1, 3));
});

test('for a guest the next episode is the one that the source lists', async () => {
  const [second, third] = [2, 3].map((episodeNumber) => ({
    ...candidateOf(`row ${episodeNumber}`, { mediaKind: 'episode' }),
    seasonNumber: 1,
    episodeNumber,
  }));
  // Each step hands on the rest of the list: the first request has two entries, the second one,
  // the last none, and with an empty list there is no next episode.
  const candidate = candidateOf('row 1', { episodes: [second!, third!] });
  // No identity is given, which is what makes this a guest. entryIdentity then gives none to the
  // listed episodes either, though they have their numbers.
  const first = PlaybackRequest.withContext(PlaybackRequest.fromCandidate(candidate), {
    mediaInfo: series,
  });
  const next = await playNextEpisode(world.providers, first);
  expect(next).toMatchObject({ candidateId: 'row 2', title: 'Salt Road', identity: undefined });
  const last = await playNextEpisode(world.providers, next!);
  expect(last?.candidateId).toBe('row 3');
  expect(await playNextEpisode(world.providers, last!)).toBeUndefined();
});

test('without the film database the next number is tried, then the next season', async () => {
  await world.addTitles('s1', ['Salt Road S01E01', 'Salt Road S02E01']);
  // Every request to the film database is answered with an error, so the numbers of seasons and
  // episodes have to be tried against the sources.
  world.filmDatabase.disturb(/./, { answer: { status: 500 } });
  // After S01E02 the number 3 is tried first; s1 doesn't have it, so the first episode of the
  // second season comes next.
  const next = await playNextEpisode(world.providers, playing(1, 2));
  expect(next?.identity).toEqual(identityOf(2, 1));
  expect(next?.episodeTitle).toBeUndefined();
  const previous = await playPreviousEpisode(world.providers, playing(1, 2));
  expect(previous?.identity).toEqual(identityOf(1, 1));
  // Before the first episode of the first season there is nothing to try, which gives undefined
  // and not an error.
  expect(await playPreviousEpisode(world.providers, playing(1, 1))).toBeUndefined();
});

test('the next episode is never one of another series, unless that is what plays', async () => {
  const files = ['Salt Road Files S01E01', 'Salt Road Files S01E02'];
  await world.addTitles('s1', files);
  // The file has the right number and a name that begins alike, yet it mustn't be taken while the
  // present stream is not itself from that series.
  expect(await playNextEpisode(world.providers, playing(1, 1))).toBeUndefined();
  const index = world.providers.read(searchIndexRepositoryProvider);
  const [chosen] = await index.searchTitles('episode', ['salt road files s01e01'], ['s1'], {
    limit: 1,
  });
  // The same files are accepted once the playing stream is one of them. The identity still is that
  // of the film database's series, so places are kept under it.
  const next = await playNextEpisode(world.providers, playing(1, 1, candidateOf(chosen!.id)));
  expect(next?.identity).toEqual(identityOf(1, 2));
});

test.each([
  ['Salt Road (US)', 'Salt Road (UK)', undefined],
  ['Salt Road (UK)', 'Salt Road (US)', undefined],
  // Called as the film database does, it may well be the same.
  ['Salt Road (US)', 'Salt Road', 'Salt Road S01E03'],
])('"%s" goes on in its own episodes, not in those of "%s"', async (name, other, last) => {
  const codes = ['S01E01', 'S01E02', 'S01E03'];
  // The other series has three episodes and the present one two, so the step after the second is
  // tempted by a row with the right number and the wrong name.
  await world.addTitles('s1', [
    ...codes.map((code) => `${other} ${code}`),
    ...codes.slice(0, 2).map((code) => `${name} ${code}`),
  ]);
  const index = world.providers.read(searchIndexRepositoryProvider);
  const entries = await index.entriesForSources(['s1'], { limit: 9 });
  const titleAfter = async (episode: number) => {
    const present = entries.find(({ title }) => title === `${name} S01E0${episode}`);
    const next = await playNextEpisode(
      world.providers,
      playing(1, episode, candidateOf(present!.id)),
    );
    return entries.find(({ id }) => id === next?.candidateId)?.title;
  };
  // The first step has both names to choose from and must keep to its own. The second has only the
  // other one: it is refused where the addition in brackets contradicts, and accepted for the
  // plain name.
  expect(await titleAfter(1)).toBe(`${name} S01E02`);
  expect(await titleAfter(2)).toBe(last);
});

test('the next episode is never one of an older series with the same name', async () => {
  // The year in brackets is all that tells the two series apart: with 1998 the row is refused,
  // with 2024 it is taken.
  await world.addTitles('s1', ['Salt Road (1998) S01E02']);
  expect(await playNextEpisode(world.providers, playing(1, 1))).toBeUndefined();
  await world.addTitles('s2', ['Salt Road (2024) S01E02']);
  const next = await playNextEpisode(world.providers, playing(1, 1));
  expect(next?.sourceId).toBe('s2');
});

test('a series that only a source has goes on with the episodes that are there', async () => {
  await world.addTitles('s1', ['Night Shift S01E03 The Lamp', 'Night Shift S02E11']);
  const index = world.providers.read(searchIndexRepositoryProvider);
  const [own] = await index.searchTitles('series', ['night shift'], ['s1'], { limit: 1 });
  // The series is known by its row in the index instead of a number of the film database, so the
  // neighbours have to come from what the source holds.
  const place = { provider: 'local', mediaType: 'episode', contentId: `local:${own!.id}` };
  const third = { ...place, seasonNumber: 1, episodeNumber: 3 };
  const next = await playNextEpisode(world.providers, { ...playing(1, 3), identity: third });
  // The numbers jump from S01E03 to S02E11, because the next episode is the next one present and
  // not the next number. Backwards the same gap is crossed again.
  expect(next?.identity).toEqual({ ...place, seasonNumber: 2, episodeNumber: 11 });
  const previous = await playPreviousEpisode(world.providers, next!);
  expect(previous).toMatchObject({ identity: third, episodeTitle: 'The Lamp' });
  expect(await playNextEpisode(world.providers, next!)).toBeUndefined();
});

test('a series that earlier versions kept by its part goes on in that season, and its places are found again', async () => {
  // The part has four episodes and stands between a first and a third season, so both its ends
  // have a neighbour that doesn't belong to it.
  const part = [1, 2, 3, 4].map((number) => `Salt Path Part 2 E0${number}`);
  await world.addTitles('s1', ['Salt Path S01E01', ...part, 'Salt Path S03E01']);
  // The part is in the name within this id. Identities under it may count the season as 1,
  // although the files belong to season 2.
  const contentId = 'local:m3u_series_s1_salt path part 2_';
  const place = { provider: 'local', mediaType: 'episode', contentId };
  const at = (seasonNumber: number, episodeNumber: number) => ({
    ...playing(1, 1),
    identity: { ...place, seasonNumber, episodeNumber },
  });
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  // One place is stored with the old season 1 and one with season 2, at 60 and 90 seconds, so that
  // each position shows which record was found.
  await progress.store(anna, [
    progressOf('', { identity: at(1, 2).identity, positionMs: 60_000 }),
    progressOf('', { identity: at(2, 4).identity, positionMs: 90_000 }),
  ]);

  const numbers = (request: PlaybackRequest | undefined) =>
    request && [request.identity?.seasonNumber, request.identity?.episodeNumber];
  const third = at(1, 3);
  const last = await playNextEpisode(world.providers, third);
  // From the old place S01E03 the next is S02E04. The answer has the new season, and its position
  // is the one stored under it.
  expect(last).toMatchObject({ identity: at(2, 4).identity, resumePosition: 90_000 });
  expect(String(last?.url)).toContain('/4.mkv');
  const upNext = await resolveNextEpisodeFor(world.providers, third.identity);
  expect(upNext).toMatchObject({ seasonNumber: 2, episodeNumber: 4, confirmed: true });
  const second = await playPreviousEpisode(world.providers, third);
  // The answer is S02E02 while its position was stored as S01E02, so the old record has to be
  // found for the new place.
  expect(second).toMatchObject({ identity: at(2, 2).identity, resumePosition: 60_000 });
  // The end is the same in both ways of counting: neither goes on to S03E01, and the one before it
  // is S02E03.
  for (const end of [last!, at(1, 4)]) {
    expect(await playNextEpisode(world.providers, end)).toBeUndefined();
    expect(numbers(await playPreviousEpisode(world.providers, end))).toEqual([2, 3]);
  }
  // The first episode of the part has none before it, although the source has an S01E01 of the
  // series.
  expect(await playPreviousEpisode(world.providers, at(1, 1))).toBeUndefined();
});

test('a silent film database keeps nobody from the next episode, but for a moment at first', async () => {
  await world.addTitles('s1', ['Salt Road S01E01', 'Salt Road S01E02', 'Salt Road S01E03']);
  world.filmDatabase.disturb(/./, { delayMs: 60_000 });
  const goOn = async (episode: number, waitMs: number) => {
    let next: PlaybackRequest | undefined;
    // The promise isn't awaited, because it can't settle before the test itself moves the clock.
    void playNextEpisode(world.providers, playing(1, episode)).then((found) => (next = found));
    // The clock may move only after the wait has been set; time that passes earlier wouldn't count
    // towards it.
    await vi.waitFor(() => expect(world.time.delaysMs).toContain(waitMs));
    await world.time.pass(waitMs);
    await vi.waitFor(async () => {
      await world.time.pass(0);
      expect(next?.identity).toEqual(identityOf(1, episode + 1));
    });
  };
  // The film database would take 60 seconds. The first episode waits 18 of them and goes on
  // without it; the second one finds it known to be silent and waits no longer.
  await goOn(1, 18_000);
  await goOn(2, 0);
});

// The first row needs the season's listing: S02E02 is in the source but only announced, so nothing
// plays. The second needs the series itself, which tells that the first season ends with episode
// 3.
test.each([
  ['one that is only announced plays next', playNextEpisode, '/season/2', undefined],
  ['the one before is in another season', playPreviousEpisode, '', identityOf(1, 3)],
])('a slow film database tells whether %s', async (_, play, part, neighbour) => {
  await world.addTitles('s1', ['Salt Road S01E03', 'Salt Road S02E01', 'Salt Road S02E02']);
  const path = `/tmdb/tv/${saltRoad.number}${part}`;
  const answer = world.filmDatabase.hold(path);
  const found = play(world.providers, playing(2, 1));
  await vi.waitFor(() => expect(world.filmDatabase.requestsTo(path)).toHaveLength(1));
  // Twelve seconds are still within the 18 that a first request waits for, so the late answer has
  // to be used.
  await world.time.pass(12_000);
  answer();
  expect((await found)?.identity).toEqual(neighbour);
});

test('the streams of sixteen episodes are kept, each for one use', () => {
  const cache = new EpisodeCandidateCache();
  const episode = (number: number) => candidateOf(`${number}`);
  // Seventeen are kept where sixteen fit, so the first one drops out and the second is the oldest
  // left. Taking that one also removes it, hence undefined the second time.
  for (let number = 1; number <= 17; number++) cache.keep(episode(number), []);
  expect(cache.take(episode(1))).toBeUndefined();
  expect([cache.take(episode(2))?.others, cache.take(episode(2))]).toEqual([[], undefined]);
});

test('an addon calls the streams of all episodes the same, and none is taken for that of another', async () => {
  const { server } = world.addons;
  // The path of the request becomes part of each url, so the urls differ by episode while the
  // addon gives nothing else to tell its streams apart.
  server.serve(/^\/two\/stream\//, ({ path }) =>
    jsonAnswer({ streams: ['a', 'b'].map((name) => ({ url: `${server.origin}${path}/${name}` })) }),
  );
  await world.addAddon('two', `${server.origin}/two`);
  const last = candidateOf('stremio:two:1', { sourceId: 'two' });
  const second = await playNextEpisode(world.providers, playing(1, 1, last));
  const first = await playPreviousEpisode(world.providers, playing(1, 2));
  // Both episodes got the same candidateId, which is why the cache can't find its streams by the
  // id alone. The urls below show that each episode has its own.
  expect(second?.candidateId).toBe(first?.candidateId);
  const cache = world.providers.read(episodeCandidateCacheProvider);
  for (const episode of [first!, second!]) {
    const urls = cache.peek(episode).map(({ url }) => String(url));
    expect(urls).toEqual([String(episode.url), `${String(episode.url).slice(0, -1)}b`]);
  }
});

// The last column is the picture of the first episode, which the second one lacks and the third
// has again. Once it is the lower picture, chosen by hand, and once the best, begun unasked.
test.each<[string, 'here' | undefined, string[], string]>([
  ['chosen by hand', 'here', ['4K', '720p'], '720p'],
  ['begun unasked', undefined, ['4K', '720p'], '4K'],
])(
  'an episode that an addon lacks in the picture that was %s changes none after it',
  async (_, chosen, [best = '', other = ''], expected) => {
    const { server } = world.addons;
    // Only the second episode is without the expected picture. In the first row it offers 4K
    // alone, while the third offers 4K and 720p.
    const offersOf = (code: string) =>
      [best, other]
        .filter((quality) => code !== '2' || quality !== expected)
        .map((quality) => ({ name: quality, title: `Salt.Road.S01E0${code}.${quality}.WEB` }));
    server.serve(/^\/two\/stream\//, ({ path }) => {
      const [, code = ''] = /:(\d)\.json/.exec(decodeURIComponent(path)) ?? [];
      const streams = offersOf(code).map((one) => ({
        ...one,
        url: `${server.origin}/${one.name}`,
      }));
      return jsonAnswer({ streams });
    });
    await world.addAddon('two', `${server.origin}/two`);
    const first = candidateOf('stremio:two:1', {
      sourceId: 'two',
      language: 'en',
      qualityLabel: expected,
      offer: { place: 1, mustBeFetched: false },
    });
    // How the version was come by is stored with it: chosen is 'here' for a choice by hand and
    // undefined otherwise.
    const lastVersion = { ...StreamCandidate.version(first), keptAt: 1, chosen };
    const record = progressOf('', { identity: identityOf(1, 1), lastVersion });
    const progress = world.providers.read(playbackProgressRepositoryProvider);
    await progress.store(anna, [{ ...record, lastCandidateId: first.id }]);

    const present = { ...playing(1, 1, first), isChosen: chosen !== undefined };
    const second = await playNextEpisode(world.providers, present);
    const third = await playNextEpisode(world.providers, second!);
    // The first row gives 4K and then 720p, the second 720p and then 4K: what had to serve once
    // doesn't become the new choice.
    expect([second, third].map((request) => request?.version?.quality)).toEqual([
      [best, other].find((quality) => quality !== expected),
      expected,
    ]);
  },
);

test('an episode of which an addon says nothing plays from another one in the picture that was chosen, and those after it as before', async () => {
  const { server } = world.addons;
  server.serve(/^\/(two|three)\/stream\//, ({ path }) => {
    // Only the addon two, and only for the second episode, answers with an error; three has both
    // pictures for each episode.
    const isSilent = /two.*:2\.json/.test(decodeURIComponent(path));
    if (isSilent) return { status: 503 };
    const names = ['2160p', '720p'].map((quality) => `Salt.Road.S01.${quality}.WEB`);
    return jsonAnswer({
      streams: names.map((title) => ({ title, url: `${server.origin}/${title}` })),
    });
  });
  await world.addAddon('two', `${server.origin}/two`);
  await world.addAddon('three', `${server.origin}/three`);
  const first = candidateOf('stremio:two:1', {
    sourceId: 'two',
    language: 'en',
    label: 'Salt.Road.S01.720p.WEB',
    qualityLabel: '720p',
    offer: { place: 1, mustBeFetched: false },
  });
  const lastVersion = { ...StreamCandidate.version(first), keptAt: 1, chosen: 'here' } as const;
  const record = progressOf('', { identity: identityOf(1, 1), lastVersion });
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  await progress.store(anna, [{ ...record, lastCandidateId: first.id }]);

  const second = await playNextEpisode(world.providers, {
    ...playing(1, 1, first),
    isChosen: true,
  });
  // The second came from three, in 720p although 2160p was there. The third returns to two, so one
  // failed answer doesn't move the series to another addon.
  const third = await playNextEpisode(world.providers, second!);
  const played = [second, third].map((request) => [request?.sourceId, request?.version?.quality]);
  expect(played).toEqual([
    ['three', '720p'],
    ['two', '720p'],
  ]);
});

test('an episode that a panel lacks plays from an addon, and those after it as they were chosen', async () => {
  await world.addTitles('s1', ['EN - Salt Road S01E01', 'EN - Salt Road S01E03']);
  const { server } = world.addons;
  // The addon has the same stream for any episode, so it could also play the third, and in a
  // better picture than a playlist title that tells none.
  server.serve(/^\/two\/stream\//, () =>
    jsonAnswer({ streams: [{ title: 'Salt.Road.S01.2160p.WEB', url: `${server.origin}/a` }] }),
  );
  await world.addAddon('two', `${server.origin}/two`);
  const first = candidateOf('now', { language: 'en', sourceId: 's1' });
  const lastVersion = { ...StreamCandidate.version(first), keptAt: 1, chosen: 'here' } as const;
  const progress = world.providers.read(playbackProgressRepositoryProvider);
  await progress.store(anna, [progressOf('', { identity: identityOf(1, 1), lastVersion })]);
  const present = { ...playing(1, 1, first), isChosen: true };
  const second = await playNextEpisode(world.providers, present);
  const third = await playNextEpisode(world.providers, second!);
  // Only the missing second episode comes from the addon. To looksAs an offer of two isn't like a
  // version from s1, so having played from it once doesn't make it the usual one.
  expect([second?.sourceId, third?.sourceId]).toEqual(['two', 's1']);
});
