/*
 * Lets single streams and versions of a series fail, and compares the whole order of ids that the
 * ranking gives at once, hours later or after weeks. Failures travel inside the request that plays
 * instead, and count for good once that request is noted as playing. A request without failures
 * tells that its own stream is well. The tests share a clock that they move by hand, and a second
 * container on the same host stands for a restart of the app.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { Address } from '../../platform/address/address.ts';
import { nextTurn } from '../../platform/frames/next_turn.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { createSourcesWorld, type SourcesWorld } from '../../sources/testing/sources_world.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { currentPlaybackProvider } from '../playback/current_playback.ts';
import { PlaybackRequest } from '../playback/playback_request.ts';
import { presentStreamProvider } from '../playback/present_stream.ts';
import type { StreamFailureKind } from '../playback/stream_failure.ts';
import type { ChosenStream } from './chosen_stream.ts';
import { failedStreamsProvider } from './failed_streams.ts';
import { candidateRankingProvider, rankStreamCandidates } from './rank_stream_candidates.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;

let world: SourcesWorld;
let now: number;
const clock = () => new Date(now);

beforeEach(async () => {
  now = Date.UTC(2026, 8, 1, 20);
  world = await createSourcesWorld([overrideValue(clockProvider, clock)]);
  await world.providers.read(appSettingsProvider.future);
  await world.providers
    .read(appSettingsProvider.notifier)
    .save({ preferredAudioLanguageCode: 'de' });
});
afterEach(async () => {
  world.providers.dispose();
  await world.end();
});

/**
 * "alike" is matched by title only and with less confidence. It stays last in each order below
 * that has it, even behind a sure stream that has failed.
 */
const film = [
  candidateOf('4k', { language: 'de', qualityLabel: '4K' }),
  candidateOf('hd', { language: 'de', qualityLabel: '720p' }),
  candidateOf('english', { language: 'en' }),
  candidateOf('alike', { language: 'de', matchKind: 'titleFallback', confidence: 0.8 }),
];

/** The ids in their order, as the title's page has them. */
function offered(
  candidates: readonly StreamCandidate[] = film,
  providers = world.providers,
  chosen?: ChosenStream,
) {
  const ranking = providers.read(candidateRankingProvider);
  return rankStreamCandidates(candidates, ranking, chosen)
    .candidates.map(({ id }) => id)
    .join(' ');
}

/**
 * The result is the request of `next`, which carries the failure of `failed`. Nothing is
 * remembered until it is passed to `plays`. Without a kind the failure is noted as one of unknown
 * cause.
 */
const replace = (failed: StreamCandidate, next: StreamCandidate, kind?: StreamFailureKind) => {
  const [before, after] = [failed, next].map((one) => PlaybackRequest.fromCandidate(one));
  return PlaybackRequest.insteadOf(before!, after!, kind);
};

/**
 * Nothing is loaded yet in the new container: whoever ranks with it first awaits the settings and
 * the stored failures.
 */
const restart = () =>
  new ProviderContainer({
    overrides: [overrideValue(hostProvider, world.host), overrideValue(clockProvider, clock)],
  });

const plays = (request: PlaybackRequest) =>
  world.providers.read(failedStreamsProvider.notifier).notePlaying(request);

test('what has failed comes last in the evening, then behind its own language, and is tried again after weeks', async () => {
  expect(offered()).toBe('4k hd english alike');
  await plays(replace(film[0]!, film[1]!, 'gone'));
  expect(offered()).toBe('hd english 4k alike');
  // Nine hours on, the failure weighs less than the language: "4k" is behind "hd" but before
  // "english" again.
  now += 9 * HOUR_MS;
  expect(offered()).toBe('hd 4k english alike');
  expect(offered(film.filter(({ id }) => id !== 'hd'))).toBe('4k english alike');
  // Failing once more puts it behind the other language again, and the weeks are counted from
  // here.
  await plays(replace(film[0]!, film[1]!, 'gone'));
  expect(offered()).toBe('hd english 4k alike');
  now += 22 * DAY_MS;
  expect(offered()).toBe('4k hd english alike');
});

test('what plays again is well, and a device remembers the rest without its address', async () => {
  // The addresses get a path with a telltale piece in it, which the check of the stored text looks
  // for further down.
  const [first, second, third] = film.map((one) => ({
    ...one,
    url: Address.parse(`http://panel.test/movie/anna/hunter2/${one.id}.mkv`)!,
  }));
  const all = [first!, second!, third!];
  // Carries the failures of both German streams, so English comes first and the two keep their
  // order by picture behind it.
  const last = PlaybackRequest.insteadOf(
    replace(first!, second!),
    PlaybackRequest.fromCandidate(third!),
  );
  await plays(last);
  expect(offered(all)).toBe('english 4k hd');
  // Clears "hd" alone. The failure of "4k" has to outlast both this and the restart.
  await plays(PlaybackRequest.fromCandidate(second!));
  const restarted = restart();
  await restarted.read(appSettingsProvider.future);
  await restarted.read(failedStreamsProvider.future);
  expect(offered(all, restarted)).toBe('hd english 4k');
  restarted.dispose();
  expect(await world.preferencesText()).not.toContain('hunter2');
  await world.providers.read(failedStreamsProvider.notifier).clear();
  expect(offered(all)).toBe('4k hd english');
});

/**
 * The given values are spread last, so they replace the defaults even where they are undefined,
 * which `addon` relies on.
 */
const episode = (id: string, values: Partial<StreamCandidate> & { language?: string } = {}) =>
  candidateOf(id, { mediaKind: 'episode', seriesId: 7, matchedTitle: 'lamp', ...values });
/**
 * The ids change with the number while the series stay 7 and 8. What is held against episode 3
 * after 1 and 2 have failed can only come through the series.
 */
const panel = (number: number) => [
  episode(`german ${number}`, { language: 'de' }),
  episode(`english ${number}`, { seriesId: 8, language: 'en' }),
];
/**
 * Without a series and a matched title `editionOf` takes a stream for an addon's and goes by
 * title, host and quality. "4K 1" and "4K 2" are then one edition and "720p 2" another.
 */
const addon = (number: number) =>
  ['4K', '720p'].map((qualityLabel) =>
    episode(`${qualityLabel} ${number}`, {
      seriesId: undefined,
      matchedTitle: undefined,
      qualityLabel,
    }),
  );

// The third row is the counterpart of the second: a file that is gone says nothing about the next
// episode, so 4K stays first.
test.each([
  ['a version of a series', panel, 'unsupportedFormat', 'german 2 english 2'],
  ["an addon's quality", addon, 'unreachable', '720p 2 4K 2'],
  ["an addon's single episode", addon, 'gone', '4K 2 720p 2'],
] as const)('the next episode after one failure of %s', async (_, streamsOf, kind, order) => {
  const [failed, next] = streamsOf(1);
  await plays(replace(failed!, next!, kind));
  expect(offered(streamsOf(2))).toBe(order);
});

test('a version that this device fails to show once yields to its own language at once and for weeks, never to another one', async () => {
  const versions = (number: number) => [
    episode(`4K ${number}`, { language: 'de', qualityLabel: '4K' }),
    episode(`720p ${number}`, { language: 'de', qualityLabel: '720p', seriesId: 9 }),
    episode(`english ${number}`, { language: 'en', seriesId: 8 }),
  ];
  const [first, instead] = versions(1);
  await plays(replace(first!, instead!, 'unsupportedFormat'));
  // Checks the same order at once and 20 hours later. Without series 9 the failed version still
  // comes before English, as there is no other German one to yield to.
  for (const passed of [0, 20 * HOUR_MS]) {
    now += passed;
    expect(offered(versions(2))).toBe('720p 2 4K 2 english 2');
    expect(offered(versions(2).filter(({ seriesId }) => seriesId !== 9))).toBe('4K 2 english 2');
  }
  // Whoever chooses it on the next day sees that it plays.
  await plays(PlaybackRequest.fromCandidate(versions(2)[0]!));
  expect(offered(versions(3))).toBe('4K 3 720p 3 english 3');
});

// Leaves out "hd", so that German has a single sure stream, and its failure decides between the
// languages.
test('after a short outage a film is in the old language again, and after a second one in the other for the evening', async () => {
  const [german, , english] = film;
  const both = [german!, english!];
  const identity = { provider: 'tmdb', mediaType: 'movie', contentId: 'movie:1' };
  const [failed, instead] = both.map((one) => ({
    ...PlaybackRequest.fromCandidate(one),
    identity,
  }));
  const outage = () => plays(PlaybackRequest.insteadOf(failed!, instead!, 'unreachable'));
  // English was started unasked. `distanceFromChosen` holds on to it only while no sure German
  // stream is free of a certain failure, so this order has to turn together with the plain one.
  const resumed = () =>
    offered(both, world.providers, { bond: 'unasked', version: StreamCandidate.version(english!) });
  await outage();
  now += 10 * MINUTE_MS;
  expect([offered(both), resumed()]).toEqual(['english 4k', 'english 4k']);
  // Twenty minutes after the first outage German is back. Yet "4k" remains behind "hd", which
  // shows that the failure is not forgotten, only lighter.
  now += 10 * MINUTE_MS;
  expect([offered(both), resumed()]).toEqual(['4k english', '4k english']);
  expect(offered()).toBe('hd 4k english alike');
  await outage();
  // The second outage is still felt after 7 hours, where the first had passed within 20 minutes.
  // After 17 hours it too yields to the language.
  now += 7 * HOUR_MS;
  expect(offered(both)).toBe('english 4k');
  now += 10 * HOUR_MS;
  expect(offered(both)).toBe('4k english');
  expect(offered()).toBe('hd 4k english alike');
});

test('an addon that was out of reach for once has its better picture again on the next day', async () => {
  const [failed, next] = addon(1).map((one) => PlaybackRequest.fromCandidate(one));
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7', episodeNumber: 1 };
  await plays(PlaybackRequest.insteadOf({ ...failed!, identity }, next!, 'unreachable'));
  // Two hours later the quality still yields, and at 20 hours it is first again. The identity says
  // that a single episode was affected.
  now += 2 * HOUR_MS;
  expect(offered(addon(2))).toBe('720p 2 4K 2');
  now += 18 * HOUR_MS;
  expect(offered(addon(2))).toBe('4K 2 720p 2');
});

test('what an addon must fetch first comes before what is surely dead, but not before what may play again', async () => {
  const offer = { place: 0, mustBeFetched: true };
  // German, but behind the English stream that can play at once. On the evening of the failure it
  // goes before "4k", and nine hours later "4k" passes both.
  const streams = [film[0]!, film[2]!, candidateOf('download', { language: 'de', offer })];
  await plays(replace(film[0]!, film[2]!, 'gone'));
  expect(offered(streams)).toBe('english download 4k');
  now += 9 * HOUR_MS;
  expect(offered(streams)).toBe('4k english download');
});

test('a clock that is set back costs one more try, and what fails then counts anew', async () => {
  await plays(replace(film[0]!, film[1]!, 'unreachable'));
  // The failure now lies three hours ahead of the clock and is not counted.
  now -= 3 * HOUR_MS;
  expect(offered()).toBe('4k hd english alike');
  await plays(replace(film[0]!, film[1]!, 'unreachable'));
  expect(offered()).toBe('hd english 4k alike');
  // An hour is enough to bring "4k" before English again. Had the earlier failure been added, this
  // would be a second outage, which lasts for the evening.
  now += HOUR_MS;
  expect(offered()).toBe('hd 4k english alike');
});

// "german" in the last column means that the failed version is first again, and "other" that it
// still yields to a second German one. For the last four kinds the version isn't blamed even on
// the same evening.
test.each([
  // What failed, and what comes first in the same evening and on the next day.
  ['unreachable', 'english', 'german'],
  ['noFilm', 'english', 'german'],
  ['unsupportedFormat', 'english', 'other'],
  ['unknown', 'english', 'other'],
  ['gone', 'german', 'german'],
  ['interrupted', 'german', 'german'],
  ['refused', 'german', 'german'],
  ['noNetwork', 'german', 'german'],
] as const)('after two episodes in a row of a version that are "%s"', async (kind, then, later) => {
  // Two different episodes have to fail. The request is noted twice for each, which must not count
  // as two failures.
  for (const number of [1, 2]) {
    const [german, english] = panel(number);
    const next = replace(german!, english!, kind);
    await plays(next);
    // Each place that is reported tells it again.
    await plays(next);
  }
  // Compares only the beginning, since the number of the episode follows the word in the id.
  expect(offered(panel(3))).toMatch(new RegExp(`^${then}`));
  now += 10 * HOUR_MS;
  const other = episode('other 4', { seriesId: 9, language: 'de' });
  expect(offered([...panel(4), other])).toMatch(new RegExp(`^${later}`));
});

test.each([
  ['unreachable', 'german'],
  ['interrupted', 'german'],
  ['gone', 'other'],
  ['unsupportedFormat', 'other'],
] as const)('on the next day an episode that was "%s" begins with "%s"', async (kind, first) => {
  const [german] = panel(1);
  const other = episode('other 1', { seriesId: 9, language: 'de' });
  await plays(replace(german!, other, kind));
  // Another episode of the series plays, which clears the version. What is left afterwards is the
  // failure of the one file.
  await plays(PlaybackRequest.fromCandidate(panel(2)[0]!));
  // On the same evening the file comes second whatever the kind. Ten hours later an outage or an
  // interruption is forgiven, while a missing file or a format that can't be shown is not.
  expect(offered([german!, other])).toBe('other 1 german 1');
  now += 10 * HOUR_MS;
  expect(offered([german!, other])).toMatch(new RegExp(`^${first}`));
});

test.each([
  ['what kind of failure it was', undefined],
  ['more than an outage', 'unreachable'],
  ['more than the silence of a server', 'silent'],
] as const)(
  'a player that does not tell %s leaves the version of a series as it was',
  async (_, kind) => {
    // Both have the same language and differ in the series. If one such failure were held against
    // series 7, "9 2" would come first.
    const [best, second] = [7, 9].map((seriesId) => episode(`${seriesId} 1`, { seriesId }));
    await plays(replace(best!, second!, kind));
    expect(offered([7, 9].map((seriesId) => episode(`${seriesId} 2`, { seriesId })))).toBe(
      '7 2 9 2',
    );
  },
);

test('a good episode between them clears a version, whatever requests still carry along', async () => {
  const [first, firstEnglish] = panel(1);
  const [third, thirdEnglish] = panel(3);
  // Takes the failure of episode 1 out of a request, to hand it on with later ones as a player
  // does when it goes on to the next episode.
  const { failures } = replace(first!, firstEnglish!, 'unreachable');
  // Episode 2 plays and clears the version, although its request still tells of episode 1.
  await plays({ ...PlaybackRequest.fromCandidate(panel(2)[0]!), failures });
  const next = { ...PlaybackRequest.fromCandidate(third!), failures };
  const english = PlaybackRequest.fromCandidate(thirdEnglish!);
  // Reports the failures of episodes 1 and 3 together. Only the third may count for the version,
  // because the second one lies between: with two in a row "english 4" would be first.
  await plays(PlaybackRequest.insteadOf(next, english, 'unreachable'));
  expect(offered(panel(4))).toBe('german 4 english 4');
  // The clearing is for the version. The file of episode 1 has failed and stays behind.
  expect(offered(panel(1))).toBe('english 1 german 1');
});

test('one episode that a source has twice is no second one', async () => {
  // Shared by both German files, so that their two failures are known as those of one episode.
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7', episodeNumber: 1 };
  const [german, english] = panel(1).map((one) => PlaybackRequest.fromCandidate(one));
  const twin = PlaybackRequest.fromCandidate(episode('twin 1', { language: 'de' }));
  const second = PlaybackRequest.insteadOf({ ...german!, identity }, twin, 'unreachable');
  // The identity is set again, as `second` was made from the twin's own request. Both failures
  // arrive in one note, and a version that had failed in two episodes would now yield to English.
  await plays(PlaybackRequest.insteadOf({ ...second, identity }, english!, 'unreachable'));
  expect(offered(panel(2))).toBe('german 2 english 2');
});

test('whoever skips on through episodes that fail begins with another version after the second one', async () => {
  const [german, english] = panel(1);
  const { failures } = replace(german!, english!, 'unreachable');
  const [next, nextEnglish] = panel(2).map((one) => PlaybackRequest.fromCandidate(one));
  // The failure of episode 1 was not noted when it happened. It arrives here, carried along with
  // that of episode 2, and the two together are enough to turn the order.
  await plays(PlaybackRequest.insteadOf({ ...next!, failures }, nextEnglish!, 'unreachable'));
  expect(offered(panel(3))).toBe('english 3 german 3');
});

test('what earlier versions of the app have remembered still counts', async () => {
  await plays(replace(film[0]!, film[1]!));
  const { value = [] } = world.providers.read(failedStreamsProvider);
  // Rebuilds the older form of an entry: no kind, but a mark that it lasts.
  const old = value.map(({ stream, at }) => ({ stream, at, isLasting: true }));
  const change = [['playback.failedStreams.v1', JSON.stringify(old)]] as const;
  // Overwrites what was just stored, so the restarted container has nothing but the old entries to
  // read.
  await world.providers.read(keyValueStoreProvider).changeWhetherStoredOrNot(change);
  const restarted = restart();
  await restarted.read(appSettingsProvider.future);
  await restarted.read(failedStreamsProvider.future);
  expect(offered(film, restarted)).toBe('hd english 4k alike');
  // An old entry takes the same course as a new one: first behind English, and the next day only
  // behind "hd".
  now += 20 * HOUR_MS;
  expect(offered(film, restarted)).toBe('hd 4k english alike');
  restarted.dispose();
});

test('what is forgotten as soon as the app has started stays so', async () => {
  await plays(replace(film[0]!, film[1]!));
  const restarted = restart();
  // Clears without waiting for the stored list. The turn that follows gives a late read its chance
  // to bring the entries back, which must not happen.
  await restarted.read(failedStreamsProvider.notifier).clear();
  await nextTurn();
  expect(restarted.read(failedStreamsProvider).value).toEqual([]);
  restarted.dispose();
});

test.each([
  ['missing', 'gone', 'movie'],
  ['on a server that is away, for a guest', 'unreachable', undefined],
] as const)(
  "an addon's film that is %s isn't tried again under its next address",
  async (_, kind, mediaType) => {
    // The host and the ids stay while the path changes with each answer, as if the addon had been
    // asked again.
    const answer = (path: string) =>
      ['4K', '720p'].map((id) =>
        candidateOf(id, {
          qualityLabel: id,
          url: Address.parse(`http://films.test/${path}/${id}`)!,
        }),
      );
    // The second row has no media type and so leaves the identity undefined, which is how a
    // guest's request looks here.
    const identity = mediaType && { provider: 'tmdb', mediaType, contentId: 'movie:1' };
    const [failed, next] = answer('1').map((one) => PlaybackRequest.fromCandidate(one));
    await plays(PlaybackRequest.insteadOf({ ...failed!, identity }, next!, kind));
    expect(offered(answer('2'))).toBe('720p 4K');
  },
);

test('a failure counts at once for what plays next, and is forgotten if nothing played after it', () => {
  const current = world.providers.read(currentPlaybackProvider.notifier);
  current.open(PlaybackRequest.fromCandidate(film[0]!));
  // Nothing is noted as playing here. The failure is known only from the present stream, so it
  // counts while that is open, and clearing the playback takes it away again.
  world.providers.read(presentStreamProvider.notifier).changeTo(replace(film[0]!, film[1]!));
  expect(offered()).toBe('hd english 4k alike');
  current.clear();
  expect(offered()).toBe('4k hd english alike');
});

test('a stream that plays like the one that failed leaves only its file to blame', async () => {
  // Both belong to series 7 in German. As "b" plays, the version is cleared in the same step, so
  // "german 1" of that series stays before English and only "a" goes to the end.
  const twins = ['a', 'b'].map((id) => episode(id, { language: 'de' }));
  await plays(replace(twins[0]!, twins[1]!));
  expect(offered([...twins, ...panel(1)])).toBe('b german 1 english 1 a');
});
