import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import { playbackProgressRecorderProvider } from '../../account/watching/playback_progress_recorder.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { type AsyncProvider, overrideValue } from '../../platform/providers/providers.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { progressOf } from '../../watch_state/testing/records.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { awaitCompleteCandidates } from '../discovery/await_complete_candidates.ts';
import { episodeCandidatesProvider } from '../discovery/episode_candidates.ts';
import { movieCandidatesProvider } from '../discovery/movie_candidates.ts';
import type { TitleStreamCandidates } from '../discovery/title_stream_candidates.ts';
import { playNextEpisode } from '../episodes/resolve_episode.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import { createStreamsWorld, type StreamsWorld } from '../testing/streams_world.ts';
import { lastChosenStreamProvider } from './chosen_stream.ts';
import { candidateRankingProvider, rankStreamCandidates } from './rank_stream_candidates.ts';

const anna = { accountId: 'anna', profileId: 'kids' };
const byHand = { chosen: 'here' } as const;
const A_DAY_MS = 24 * 60 * 60 * 1000;
const series = { provider: 'tmdb', mediaType: 'episode', contentId: `tv:${saltRoad.number}` };

let world: StreamsWorld;
beforeEach(async () => {
  world = await createStreamsWorld([overrideValue(userScopeReaderProvider, async () => anna)]);
});
afterEach(() => world.end());

const wish = (preferredAudioLanguageCode: string) =>
  world.providers.read(appSettingsProvider.notifier).save({ preferredAudioLanguageCode });

/** The streams of a title as its page offers them. */
async function ranked(
  streams: AsyncProvider<TitleStreamCandidates>,
  title: ProgressLookupKey,
): Promise<readonly StreamCandidate[]> {
  const found = await awaitCompleteCandidates(world.providers, streams, 8000);
  return rankStreamCandidates(
    found?.candidates ?? [],
    world.providers.read(candidateRankingProvider),
    await world.providers.read(lastChosenStreamProvider(title).future),
  ).candidates;
}

const offered = (episodeNumber: number) =>
  ranked(
    episodeCandidatesProvider({
      seriesContentId: series.contentId,
      seriesTitle: saltRoad.title,
      seasonNumber: 1,
      episodeNumber,
      episodeTitle: '',
    }),
    series,
  );

async function watched(
  { id }: Pick<StreamCandidate, 'id'>,
  more: Partial<PlaybackProgressRecord> = {},
): Promise<void> {
  const identity = { ...series, seasonNumber: 1, episodeNumber: 1 };
  const record = progressOf('', { identity, lastCandidateId: id, ...more });
  await world.providers.read(playbackProgressRepositoryProvider).store(anna, [record]);
}

test.each([
  ['Salt Road S01E01 VF', 'Salt Road S01E02 VF'],
  ['Salt Road S01E01 VOSTFR', 'Salt Road S01E02 VOSTFR'],
  ['EN - Salt Road S01E01', 'EN - Salt Road S01E02'],
])('who watched "%s" of a playlist gets "%s" next, also on another day', async (label, next) => {
  const versions = (code: string) => [
    `Salt Road ${code} VOSTFR`,
    `Salt Road ${code} VF`,
    `EN - Salt Road ${code}`,
  ];
  await world.addTitles('s1', [...versions('S01E01'), ...versions('S01E02')]);
  const first = (await offered(1)).find((one) => one.label === label)!;
  const playing = PlaybackRequest.withContext(PlaybackRequest.fromCandidate(first), {
    identity: { ...series, seasonNumber: 1, episodeNumber: 1 },
    candidateId: first.id,
    mediaInfo: { title: saltRoad.title, provider: 'tmdb', mediaType: 'tv' },
  });
  const { candidateId } = (await playNextEpisode(world.providers, playing)) ?? {};
  await watched(first);
  const [best] = await offered(2);
  expect([best?.label, best?.id]).toEqual([next, candidateId]);
});

/** A panel for French viewers that has a series under these names. Only what is called French may lack an episode. */
async function addPanel(
  names: readonly string[],
  { missing, titles = [] }: { missing?: number; titles?: readonly (readonly string[])[] } = {},
): Promise<void> {
  const panel = await StandInServer.start();
  onTestFinished(() => panel.close());
  panel.serve('/player_api.php', ({ query }) => {
    const id = Number(query.get('series_id'));
    const isFrench = names[id - 1]?.startsWith('FR');
    const episodes = [1, 2, 3]
      .filter((number) => !isFrench || number !== missing)
      .map((number) => ({
        id: id * 10 + number,
        episode_num: number,
        title: titles[id - 1]?.[number - 1],
      }));
    if (id) return jsonAnswer({ episodes: { 1: episodes } });
    const isOfSeries = query.get('action') === 'get_series';
    return jsonAnswer(isOfSeries ? names.map((name, at) => ({ name, series_id: at + 1 })) : []);
  });
  await wish('fr');
  const configValues = { baseUrl: panel.origin, username: 'anna', password: 'lamp' };
  await world.addPanel('panel', { configValues });
  await world.coordinator.syncNow('panel');
}

const plays = async (episode: number) => (await offered(episode))[0]?.label;

/** Plays what Play starts, to its end. */
async function watch(episodeNumber: number): Promise<void> {
  const [best] = await offered(episodeNumber);
  const playing = PlaybackRequest.withContext(PlaybackRequest.fromCandidate(best!), {
    identity: { ...series, seasonNumber: 1, episodeNumber },
    candidateId: best!.id,
  });
  const end = { position: 2_600_000, duration: 2_700_000, completed: true, rewound: false };
  await world.providers.read(playbackProgressRecorderProvider).record(playing, end);
}

test('an episode that is only there in another language says nothing of the next one', async () => {
  await addPanel(['FR - Salt Road', 'EN - Salt Road'], { missing: 2 });
  await watch(1);
  expect(await plays(2)).toBe('EN - Salt Road E2');
  await watch(2);
  expect(await plays(3)).toBe('FR - Salt Road E3');
});

test('of two series with one name the one that was begun goes on', async () => {
  const titles = [
    ['The Quay', 'The Ferry', 'A Storm'],
    ['A Ghost', 'The Inn', 'The Attic'],
  ];
  await addPanel(['Salt Road', 'Salt Road'], { titles });
  expect(await plays(1)).toContain('A Ghost');
  await watch(1);
  for (const day of [2, 3]) {
    await world.coordinator.syncNow('panel');
    await world.time.pass(A_DAY_MS);
    expect(await plays(day)).toContain(titles[1]![day - 1]);
    await watch(day);
  }
});

test('a version that was chosen on another device lasts here, also once the panel was read anew', async () => {
  await addPanel(['FR - Salt Road', 'EN - Salt Road']);
  await watched({ id: 'xtream_episode_panel_21' });
  // Until then only the panel knows what that is.
  await vi.waitFor(async () => expect(await plays(1)).toBe('EN - Salt Road E1'), 8000);
  await watch(1);
  await world.coordinator.syncNow('panel');
  await world.time.pass(A_DAY_MS);
  expect(await plays(2)).toBe('EN - Salt Road E2');
});

test('what was watched of a panel comes with the first that is found, also after the panel was read anew', async () => {
  const names = ['FR - Salt Road', 'Salt Road', 'EN - Salt Road', 'Salt Road 4K'];
  await addPanel(names);
  expect(await plays(1)).toBe('FR - Salt Road E1');
  for (const [at, name] of names.entries()) {
    const id = `xtream_episode_panel_${at + 1}1`;
    const version = {
      language: ['fr', '', 'en', ''][at]!,
      isSubtitled: false,
      label: `${name} E1`,
    };
    const lastVersion = { ...version, sourceId: 'panel', seriesId: at + 1, keptAt: at, ...byHand };
    await watched({ id }, { lastVersion });
    await world.coordinator.syncNow('panel');
    await world.time.pass(A_DAY_MS);
    expect(await plays(2)).toBe(`${name} E2`);
  }
});

test.each([
  ['on this device', true],
  ['on another device', false],
])(
  'a film that was watched under another name %s is found at once, though the film database is silent',
  async (_, isHere) => {
    const { title, frenchTitle, number } = films[0]!;
    await world.addTitles('s1', [`EN - ${title} (2021)`, `FR - ${frenchTitle} (2021)`]);
    world.filmDatabase.disturb(/./, { delayMs: 60_000 });
    const index = world.providers.read(searchIndexRepositoryProvider);
    const entries = await index.entriesForSources(['s1'], { limit: 2 });
    const french = entries.find((entry) => entry.title.startsWith('FR'))!;
    const film = { provider: 'tmdb', mediaType: 'movie', contentId: `movie:${number}` };
    const version = { language: 'fr', isSubtitled: false, sourceId: 's1', label: french.title };
    const lastVersion = { ...version, name: normalizeTitle(frenchTitle), keptAt: 1, ...byHand };
    await watched(french, { identity: film, lastVersion: isHere ? lastVersion : undefined });
    const streams = movieCandidatesProvider({ contentId: film.contentId, title, year: '2021' });
    const [best] = await ranked(streams, film);
    expect(best?.label).toBe(french.title);
  },
);

test('a place from before tells no choice: the series goes on in the language of the settings', async () => {
  await world.addTitles('s1', ['FR - Salt Road S01E01', 'EN - Salt Road S01E01']);
  await wish('en');
  const french = (await offered(1)).find(({ label }) => label.startsWith('FR'))!;
  await watched(french, { lastVersion: { ...StreamCandidate.version(french), keptAt: 1 } });
  expect(await plays(1)).toBe('EN - Salt Road S01E01');
});

test('who wishes for another language since gets it in what was begun before, too', async () => {
  await world.addTitles('s1', ['FR - Salt Road S01E01', 'EN - Salt Road S01E01']);
  await wish('en');
  const french = (await offered(1)).find(({ label }) => label.startsWith('FR'))!;
  const lastVersion = {
    ...StreamCandidate.version(french),
    keptAt: 1,
    wantedLanguage: 'en',
    ...byHand,
  };
  await watched(french, { lastVersion });
  expect((await offered(1))[0]).toMatchObject({ id: french.id });
  await wish('de');
  expect((await offered(1))[0]?.label).toBe('EN - Salt Road S01E01');
});
