/*
 * Checks which streams count as people's own choice, and in which order the others are kept for
 * another try. Both parts run in a real ProviderContainer with a fixed ranking, so the expected
 * order comes from the language rule and not from settings. The second test walks one container
 * through a start, a change during playback and a new choice, so each step builds on the one
 * before.
 */
import { expect, test } from 'vitest';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { candidateOf } from '../../../catalog/candidates/testing/candidate_of.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { candidateRankingProvider } from '../../../catalog/ranking/rank_stream_candidates.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import {
  overrideValue,
  ProviderContainer,
  streamProvider,
} from '../../../platform/providers/providers.ts';
import { isOwnChoice, rememberOtherCandidates } from './choose_candidate.ts';

/**
 * With the locale "en" and language as the sole rule, English streams rank ahead of French ones
 * wherever they stand in the list.
 */
const ranking = {
  rules: [{ criterion: 'language' }],
  locale: 'en',
  priorities: new Map(),
} as const;
const english = candidateOf('EN', { language: 'en' });
const french = candidateOf('FR', { language: 'fr' });
/**
 * A match by title alone, which the ranking doesn't recommend even when it is the one stream
 * offered.
 */
const alike = candidateOf('Upside', { matchKind: 'titleFallback', confidence: 0.85 });

const startProviders = () =>
  new ProviderContainer({ overrides: [overrideValue(candidateRankingProvider, ranking)] });

test.each<[string, readonly StreamCandidate[], StreamCandidate, boolean]>([
  ['what Play would start is none', [french, english], english, false],
  ['another version is one', [french, english], french, true],
  ['what is only called alike is one', [french, alike], alike, true],
  ['also where there is nothing else', [alike], alike, true],
])('of the streams of a title, as a choice of their own: %s', (_what, offered, taken, expected) => {
  const candidates = streamProvider<TitleStreamCandidates>((_ref, emit) =>
    emit({
      candidates: offered,
      totalSources: 1,
      searchedSources: 1,
      pendingSourceIds: [],
      unreadSourceIds: [],
      complete: true,
    }),
  );
  const chosen = streamProvider<ChosenStream>((_ref, emit) => emit({}));
  const providers = startProviders();
  // isOwnChoice reads once and takes a missing value for an empty list, so both streams have to be
  // listened to first. The cast is there because the two have different value types.
  for (const one of [candidates, chosen]) providers.listen(one as typeof chosen, () => undefined);
  expect(isOwnChoice(providers, { candidates, chosen }, taken)).toBe(expected);
});

test('a version that people chose goes on from another source when its stream fails', () => {
  const providers = startProviders();
  // Makes en s1, fr s1, en s2, fr s2 in this order: the inner languages run through before the
  // next source.
  const offered = ['s1', 's2'].flatMap((sourceId) =>
    ['en', 'fr'].map((language) => candidateOf(`${language} ${sourceId}`, { language, sourceId })),
  );
  const [englishHere, frenchHere, englishThere, frenchThere] = offered;
  // Put by hand in the order that the ranking would give, language first, since
  // rememberOtherCandidates expects a ranked list.
  const ranked = [englishHere!, englishThere!, frenchHere!, frenchThere!];
  const others = () => providers.read(streamCandidatesProvider).map(({ id }) => id);
  rememberOtherCandidates(providers, ranked, englishHere!);
  // Taking the best one leaves the rest as ranked, so English from the other source comes next.
  expect(others()).toEqual(['en s2', 'fr s1', 'fr s2']);
  const taken = { ...PlaybackRequest.fromCandidate(frenchThere!), isChosen: true };
  providers.read(streamCandidatesProvider.notifier).changeTo(taken);
  // After a change to French by choice, the other French stream moves to the front, and en s1,
  // which was playing, is back among the others.
  expect(others()).toEqual(['fr s1', 'en s1', 'en s2']);
  rememberOtherCandidates(providers, ranked, frenchHere!);
  // Choosing from the list before playback gives the same kind of order: the same language first,
  // then the rest as ranked.
  expect(others()).toEqual(['fr s2', 'en s1', 'en s2']);
});
