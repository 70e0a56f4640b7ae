/*
 * Fails films of one source and looks at which stream another film then begins with. A test notes
 * a request as playing, and that request carries the failures of the streams it replaced. The
 * ranking is then read anew from the providers and the recommended id compared. Time is a plain
 * number that the tests move by hand, so the hours after a failure pass without waiting. The
 * sources and the German audio setting are put in place before each test, as the expected ids
 * depend on both.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { Address } from '../../platform/address/address.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import type { StreamFailureKind } from '../playback/stream_failure.ts';
import type { ChosenStream } from './chosen_stream.ts';
import { failedStreamsProvider } from './failed_streams.ts';
import { failsAgain } from './known_failures.ts';
import { candidateRankingProvider, rankStreamCandidates } from './rank_stream_candidates.ts';

const HOUR_MS = 3_600_000;

let world: SourcesWorld;
/**
 * Milliseconds that `clock` reads on each call, so adding to it moves the time for the first
 * container and a restarted one alike.
 */
let now: number;
const clock = () => new Date(now);

// The evening begins at 20:00 UTC on 1 September, as months count from 0. German is saved as the
// wanted language, which is why "b 4K en" loses to "b 720p de" in spite of its picture.
beforeEach(async () => {
  now = Date.UTC(2026, 8, 1, 20);
  world = await createSourcesWorld([overrideValue(clockProvider, clock)]);
  await world.providers.read(appSettingsProvider.future);
  await world.providers
    .read(appSettingsProvider.notifier)
    .save({ preferredAudioLanguageCode: 'de' });
  for (const id of ['a', 'b']) await addSource(sourceOf(id));
});
afterEach(async () => {
  world.providers.dispose();
  await world.end();
});

async function addSource(source: SourceRecord): Promise<void> {
  await world.providers.read(sourcesRepositoryProvider).upsertSource(source);
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
}

/**
 * Merges the facts into the stored record, so a field is only taken away by naming it as
 * undefined. The list has to be reloaded for the notifier to have the change.
 */
async function reads(id: string, facts: Partial<SourceRecord>): Promise<void> {
  const sources = world.providers.read(sourcesRepositoryProvider);
  await sources.updateRuntimeState(id, (source) => ({ ...source, ...facts }));
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
}

/**
 * The id leaves out the title while the address has it: films 1 and 99 both have an "a 4K de", but
 * under /1/ and /99/. Expected ids can so be compared from film to film.
 */
const streamOf = (sourceId: string, title: number, qualityLabel: string, language = 'de') =>
  candidateOf(`${sourceId} ${qualityLabel} ${language}`, {
    sourceId,
    qualityLabel,
    language,
    url: Address.parse(`http://${sourceId}.test/${title}/${qualityLabel}/${language}.mkv`)!,
    matchedTitle: 'lamp',
  });

/** Panel "a" has the better picture. */
const filmOf = (title: number) => [
  streamOf('a', title, '4K'),
  streamOf('a', title, '1080p'),
  streamOf('b', title, '720p'),
  streamOf('b', title, '4K', 'en'),
];

/**
 * Film 99 is not among the films that tests let fail, so what changes its beginning was learned
 * from another film.
 */
function begins(
  candidates = filmOf(99),
  providers = world.providers,
  chosen?: ChosenStream,
): string | undefined {
  const ranking = providers.read(candidateRankingProvider);
  return rankStreamCandidates(candidates, ranking, chosen).recommended?.id;
}

/** All that panel "a" has of a film fails, and panel "b" steps in. */
async function fails(title: number, kind: StreamFailureKind): Promise<void> {
  const identity = { provider: 'tmdb', mediaType: 'movie', contentId: `movie:${title}` };
  // Takes the first three of the four: both German streams of "a", then the German one of "b".
  // They share one identity, so two failures in here are still those of one film.
  const [best, second, other] = filmOf(title).map((one) => ({
    ...PlaybackRequest.fromCandidate(one),
    identity,
  }));
  // The failures add up along the chain: "a 4K de" gives way to "a 1080p de", and that to "b 720p
  // de". Noting the last request alone therefore reports both.
  const instead = PlaybackRequest.insteadOf(best!, second!, kind);
  await plays(PlaybackRequest.insteadOf(instead, other!, kind));
}

const plays = (request: PlaybackRequest) =>
  world.providers.read(failedStreamsProvider.notifier).notePlaying(request);

// Silence counts against the panel after one film. Three other kinds need a second film, and the
// last four leave the panel first even then, since they don't move film 99 at all.
test.each<[StreamFailureKind, string, string]>([
  // What the next film begins with after one, and after two that have failed so.
  ['silent', 'b 720p de', 'b 720p de'],
  ['unreachable', 'a 4K de', 'b 720p de'],
  ['noFilm', 'a 4K de', 'b 720p de'],
  ['refused', 'a 4K de', 'b 720p de'],
  ['gone', 'a 4K de', 'a 4K de'],
  ['unsupportedFormat', 'a 4K de', 'a 4K de'],
  ['interrupted', 'a 4K de', 'a 4K de'],
  ['noNetwork', 'a 4K de', 'a 4K de'],
])(
  'of two panels the one whose films are "%s" comes second for the evening',
  async (kind, one, two) => {
    await fails(1, kind);
    expect(begins()).toBe(one);
    await fails(2, kind);
    expect(begins()).toBe(two);
    // Shares the host and the clock but no memory, so it knows just what was stored. Its settings,
    // failures and sources are awaited first, or the ranking could be read before they are there.
    const restarted = new ProviderContainer({
      overrides: [overrideValue(hostProvider, world.host), overrideValue(clockProvider, clock)],
    });
    await restarted.read(appSettingsProvider.future);
    await restarted.read(failedStreamsProvider.future);
    await restarted.read(sourcesNotifierProvider.future);
    // Seven hours after the failures they still count, and two hours later, at nine, they no
    // longer do. The limit lies somewhere between.
    now += 7 * HOUR_MS;
    expect(begins(filmOf(99), restarted)).toBe(two);
    now += 2 * HOUR_MS;
    expect(begins(filmOf(99), restarted)).toBe('a 4K de');
    restarted.dispose();
  },
);

test('a silent panel plays what no other one has in that language', async () => {
  await fails(1, 'silent');
  // What remains is German from "a" and English from "b": the language outweighs the silence.
  expect(begins(filmOf(99).filter(({ id }) => id !== 'b 720p de'))).toBe('a 4K de');
});

test('a film that was chosen by hand from a silent panel goes on in its language, and in itself once it plays', async () => {
  const film = filmOf(99);
  const [chosen] = film;
  const { id, sourceId } = chosen!;
  const choice = { id, sourceId, version: StreamCandidate.version(chosen!) };
  await fails(1, 'silent');
  expect(begins(film, world.providers, choice)).toBe('b 720p de');
  // The same choice is passed before and after. Only the note that the stream plays lets it come
  // first again.
  await plays({ ...PlaybackRequest.fromCandidate(chosen!), isChosen: true });
  expect(begins(film, world.providers, choice)).toBe('a 4K de');
});

test('a silent panel is well again once something of it plays, or it was read anew', async () => {
  await fails(1, 'silent');
  await plays(PlaybackRequest.fromCandidate(streamOf('a', 5, '4K')));
  expect(begins()).toBe('a 4K de');
  await fails(2, 'silent');
  // This reading is an hour older than the failure and so proves nothing. The next one is dated 59
  // minutes and 59 seconds after it, and that clears the panel.
  await reads('a', { lastIndexedAt: new Date(now - HOUR_MS).toISOString() });
  expect(begins()).toBe('b 720p de');
  now += HOUR_MS;
  await reads('a', { lastIndexedAt: new Date(now - 1000).toISOString() });
  expect(begins()).toBe('a 4K de');
});

test('a panel whose account has expired comes second until it was read anew', async () => {
  // No failure is noted here: the state in the source's record is enough to put the panel second.
  await reads('a', { indexState: 'stale', lastIndexError: 'ACCOUNT_EXPIRED' });
  expect(begins()).toBe('b 720p de');
  expect(begins(filmOf(99).filter(({ sourceId }) => sourceId === 'a'))).toBe('a 4K de');
  await reads('a', { indexState: 'ready', lastIndexError: undefined });
  expect(begins()).toBe('a 4K de');
});

test('where there is nothing else to play, a silent panel is searched and played as ever', async () => {
  await fails(1, 'silent');
  const chance = () => {
    const { failures } = world.providers.read(candidateRankingProvider);
    return failsAgain(streamOf('a', 99, '4K'), failures);
  };
  // Asks for the verdict itself, as the recommended id couldn't show it: without "b" the streams
  // of "a" come first either way.
  expect(chance()).toBe('likely');
  await world.providers.read(sourcesRepositoryProvider).setSourceActive('b', false);
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  expect(chance()).toBeUndefined();
});

test("an addon's server may only be slow with one file", async () => {
  // Has the id of the panel from the setup and takes its place, now as an addon. The same silence
  // would move a panel to second place.
  await addSource(sourceOf('a', { type: 'stremio' }));
  await fails(1, 'silent');
  expect(begins()).toBe('a 4K de');
});
