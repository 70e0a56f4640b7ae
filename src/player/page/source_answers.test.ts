/*
 * Checks which stream a player gets after a failure and which ones a viewer is offered. Most tests
 * call onNextCandidate directly with the failed request, the position, the ids already tried and
 * the kind of failure; one drives a whole player on a stage. Several repeat their checks with
 * candidates that went through the native player's payload, so that a field the choice depends on
 * can't get lost on the way to a TV.
 */
import { expect, test } from 'vitest';
import { candidateNames } from '../../catalog/candidates/candidate_facts.ts';
import type { PlaybackEpisodeEntry } from '../../catalog/candidates/playback_episode_entry.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { StreamFailureKind } from '../../catalog/playback/stream_failure.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import { alternateJson } from '../../native_player/payload/alternate_json.ts';
import { readAlternates } from '../../native_player/tv_player/session/stream_orders.ts';
import { Address } from '../../platform/address/address.ts';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { PlayerStage, requestFor } from '../testing/player_stage.ts';
import { offerOthersOf, sourceAnswers } from './source_answers.ts';

const identity = {
  provider: 'local',
  mediaType: 'episode',
  contentId: 'local:series 9',
  seasonNumber: 1,
  episodeNumber: 1,
};
const mediaInfo = { title: 'Salt Road', provider: 'local', mediaType: 'tv' };
/**
 * A plain entry of the source without an identity: the test expects one to be made from that of
 * the playing episode.
 */
const second: PlaybackEpisodeEntry = {
  id: 'row 2',
  title: 'SALT ROAD S01 E02',
  mediaKind: 'episode',
  sourceId: 'panel',
  sourceName: 'Panel',
  headers: {},
  protocol: 'progressive',
  seasonNumber: 1,
  episodeNumber: 2,
};

/** As the player of a TV is told of them. */
function asOnTv(candidates: readonly StreamCandidate[]): readonly StreamCandidate[] {
  // Writes the candidates as the payload has them and reads them back, so only what the payload
  // carries is left.
  const alternates = candidates.map(alternateJson);
  return readAlternates({ alternates }, { title: 'Salt Road', isLive: false, episodes: [] });
}

test('from another source an episode keeps its name, and those that follow belong to its series', async () => {
  const other = candidateOf('other', { episodes: [second] });
  const { onNextCandidate } = sourceAnswers([other], { showLayer: async () => undefined }, 'tv');
  const episode = { episodeTitle: 'Salt and Iron', episodeStillUrl: 'http://images.test/1.jpg' };
  const playing = requestFor('1.mkv', { identity, mediaInfo, ...episode });
  // 60,000 is the position in milliseconds at which the next stream has to take over.
  const next = await onNextCandidate?.(playing, 60_000, new Set(['1.mkv']));
  const place = { candidateId: 'other', resumePosition: 60_000 };
  expect(next).toMatchObject({ identity, mediaInfo, ...episode, ...place });
  expect(next?.episodes).toMatchObject([
    { identity: { ...identity, episodeNumber: 2 }, mediaInfo },
  ]);
});

test('after a failure only what is surely the title goes on, on a TV too', async () => {
  // A match by title with this confidence isn't sure enough by itself; having been chosen before
  // makes it so.
  const alike = { matchKind: 'titleFallback', confidence: 0.85 } as const;
  const others = [
    candidateOf('Salt Road Files', alike),
    candidateOf('Salt Road', { language: 'fr' }),
    candidateOf('Salt Road Stories', { ...alike, wasChosen: true }),
  ];
  for (const candidates of [others, asOnTv(others)]) {
    const { onNextCandidate, untriedStreams } = sourceAnswers(
      candidates,
      { showLayer: async () => undefined },
      'tv',
    );
    // Passes no kind of failure, so the address of the failed stream plays no part in the choice.
    const next = async (...failed: string[]) =>
      (await onNextCandidate?.(requestFor('1.mkv'), 0, new Set(failed)))?.candidateId;
    expect(await next()).toBe('Salt Road');
    expect(await next('Salt Road')).toBe('Salt Road Stories');
    // "Salt Road Files" is still untried, but the answer is nothing rather than a doubtful title.
    expect(await next('Salt Road', 'Salt Road Stories')).toBeUndefined();
    // Of three streams one has failed and one is unsure, which leaves one.
    expect(untriedStreams?.(new Set(['Salt Road']))).toHaveLength(1);
    expect(candidateNames(candidates[1]!).title).toBe('FR');
  }
});

test('after silence another server is asked next if it has the same language, on a TV too', async () => {
  // The first letter of an id picks the port. The host is the same for all, so here the port alone
  // tells two servers apart.
  const ports: Record<string, number> = { a: 8080, b: 2095 };
  const streamOf = (id: string, language: string) =>
    candidateOf(id, {
      language,
      url: Address.parse(`http://panels.test:${ports[id.slice(0, 1)]}/${id}`)!,
    });
  const others = [streamOf('a hd', 'de'), streamOf('b en', 'en'), streamOf('b hd', 'de')];
  // The failed stream isn't among the others, so its id needn't be in the set of those tried.
  const failed = PlaybackRequest.fromCandidate(streamOf('a 4k', 'de'));
  for (const candidates of [others, asOnTv(others)]) {
    const { onNextCandidate } = sourceAnswers(
      candidates,
      { showLayer: async () => undefined },
      'tv',
    );
    const after = async (kind: StreamFailureKind, ...tried: string[]) =>
      (await onNextCandidate?.(failed, 0, new Set(tried), kind))?.candidateId;
    // Only "silent" hands the failed address to the ranking; an unreachable stream is followed by
    // the first one left.
    expect(await after('unreachable')).toBe('a hd');
    // "a hd" is on the silent server and "b en" in another language, so the third in the list
    // comes first.
    expect(await after('silent')).toBe('b hd');
    // With "b hd" gone, the same language on the silent server goes before another language
    // elsewhere.
    expect(await after('silent', 'b hd')).toBe('a hd');
  }
});

// The last value of a row tells whether the other server is asked next. Where it is false, the
// stream on the silent server is expected instead, not an empty answer.
test.each<[string, Partial<StreamCandidate>, boolean]>([
  ['likely speaks the same', { likelyLanguage: 'de' }, true],
  ['likely speaks another language', { likelyLanguage: 'fr' }, false],
  ['an addon has', { likelyLanguage: 'de', offer: { place: 0, mustBeFetched: false } }, true],
  ['must be fetched', { likelyLanguage: 'de', offer: { place: 0, mustBeFetched: true } }, false],
  [
    'may be a notice',
    { likelyLanguage: 'de', offer: { place: 0, mustBeFetched: false, notice: 2 } },
    false,
  ],
])('after silence what %s is asked next or not, on a TV too', async (_, values, isNext) => {
  const at = (server: string) => ({ url: Address.parse(`http://${server}.test/1`)! });
  // Stands first in the list, so the other server can win only by being preferred, never by its
  // place.
  const others = [
    candidateOf('same server', { likelyLanguage: 'de', ...at('a') }),
    candidateOf('other server', { ...values, ...at('b') }),
  ];
  // Shares its server with the first candidate, which makes that one the less promising after
  // silence.
  const failed = { ...requestFor('4k'), ...at('a') };
  for (const candidates of [others, asOnTv(others)]) {
    const answers = sourceAnswers(candidates, { showLayer: async () => undefined }, 'tv');
    const next = await answers.onNextCandidate?.(failed, 0, new Set(), 'silent');
    expect(next?.candidateId).toBe(isNext ? 'other server' : 'same server');
  }
});

// A row holds what is added to the failed request, the language of the replacement and whether the
// replacement still counts as chosen. That needs both a choice by hand and the same language.
test.each([
  ['one in the same language', { isChosen: true }, 'en', true],
  ['one in another language', { isChosen: true }, 'fr', false],
  ['one after a stream that started unasked', {}, 'en', false],
])('a choice by hand that fails lasts in %s, or not', async (_, how, language, isChosen) => {
  const others = [candidateOf('other', { language })];
  const { onNextCandidate } = sourceAnswers(others, { showLayer: async () => undefined }, 'tv');
  const english = PlaybackRequest.fromCandidate(candidateOf('now', { language: 'en' }));
  const next = await onNextCandidate?.({ ...english, ...how }, 0, new Set(['now']));
  // The replacement is marked as a stopgap in every row, whether or not the choice lasts.
  expect(next).toMatchObject({ isChosen, isStopgap: true });
});

test.each([0, 1])(
  'a film that was paused over night goes on from where it lies now, with %i others to choose from',
  async (count) => {
    // With a count of 0 the list is empty, and sourceAnswers returns onNextCandidate alone.
    const others = [candidateOf('other')].slice(0, count);
    const fresh = requestFor('film.mkv?fresh').url;
    // Gives a new address only after a failure and only once. Otherwise it returns the very same
    // object, which is how onNextCandidate sees that nothing has moved.
    const renew: RenewStream = async (stream, { hasFailed = false } = {}) =>
      hasFailed && stream.url !== fresh ? { ...stream, url: fresh, firstUrl: stream.url } : stream;
    const answers = sourceAnswers(others, { showLayer: async () => undefined }, 'tv', renew);
    const stage = new PlayerStage(requestFor('film.mkv', { isChosen: true }), answers);
    // Given in seconds; the last opening is checked in milliseconds, 300,000.
    await stage.play({ at: 300 });
    await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
    await stage.fail('OPEN_FAILED', 'HTTP error 410 Gone');
    // The stream that broke off is opened again at its old address; only the refusal with 410
    // leads to the fresh one.
    expect(stage.opened).toEqual(['film.mkv', 'film.mkv', 'film.mkv?fresh']);
    expect(stage.openings.at(-1)?.startMs).toBe(300_000);
    const { request, view } = stage.player;
    // A new address is no new choice: the mark of the viewer's choice stays, and no failure is
    // left over.
    expect([request.isChosen, request.failures, view.failure]).toEqual([
      true,
      undefined,
      undefined,
    ]);
    // What fails there, too, is left.
    await stage.fail('OPEN_FAILED', 'HTTP error 410 Gone');
    // The fresh address can't be renewed again, so the next candidate follows, or the failure is
    // shown if there is none.
    expect(stage.player.request.candidateId).toBe(count > 0 ? 'other' : 'film.mkv');
    expect(stage.player.view.failure).toBe(count > 0 ? undefined : 'gone');
  },
);

test('of a server that says nothing nobody waits for another address', async () => {
  // Would always offer another address, but on the same server, which doesn't count as moved while
  // that server is silent.
  const renew: RenewStream = async (stream) => ({
    ...stream,
    url: requestFor('film.mkv?fresh').url,
  });
  const layers = { showLayer: async () => undefined };
  const { onNextCandidate } = sourceAnswers([candidateOf('other')], layers, 'tv', renew);
  const playing = requestFor('film.mkv');
  // The kind matters here: without it the renewed address of the same film would be the answer.
  const next = await onNextCandidate?.(playing, 0, new Set(['film.mkv']), 'unreachable');
  expect(next?.candidateId).toBe('other');
});

test('whoever changes to another stream is offered the one before, not the one that plays', () => {
  const providers = new ProviderContainer();
  const [a, b, c, next] = ['a', 'b', 'c', 'next episode'].map((id) => candidateOf(id));
  // Changes the playing stream and then reads the offer, so each call builds on the state the one
  // before has left.
  const offeredWhile = (playing = a!) => {
    offerOthersOf(providers, PlaybackRequest.fromCandidate(playing));
    return providers.read(streamCandidatesProvider);
  };
  providers.read(streamCandidatesProvider.notifier).set([b!, c!], a);
  expect(offeredWhile(a)).toEqual([b, c]);
  // The stream left behind returns to its old place in the order instead of going to the end.
  expect(offeredWhile(b)).toEqual([a, c]);
  expect(offeredWhile(c)).toEqual([a, b]);
  expect(offeredWhile(a)).toEqual([b, c]);
  // A prepared episode brings its own list, which replaces that of the title: a and c are no
  // longer offered afterwards.
  providers.read(episodeCandidateCacheProvider).keep(next!, [b!]);
  expect(offeredWhile(next)).toEqual([b]);
  expect(offeredWhile(b)).toEqual([next]);
});
