import { expect, test } from 'vitest';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import { type CandidateRanking, compareWithinSource } from './compare_candidates.ts';
import { prioritize, rankStreamCandidates } from './rank_stream_candidates.ts';
import { rankingRulesFor } from './ranking_rules.ts';

const byDefault: CandidateRanking = {
  rules: rankingRulesFor(undefined, 'desktop', ['wifi']),
  locale: 'en',
  priorities: new Map([
    ['s1', 0],
    ['s2', 1],
  ]),
};

const ranked = (candidates: readonly StreamCandidate[], ranking = byDefault): string =>
  rankStreamCandidates(candidates, ranking)
    .candidates.map(({ id }) => id)
    .join(' ');

const withRules = (...rules: CandidateRanking['rules']): CandidateRanking => ({
  ...byDefault,
  rules,
});

const byTitle = { matchKind: 'titleFallback', confidence: 1 } as const;
const abcd = [
  candidateOf('A', { qualityLabel: '720p' }),
  candidateOf('B', { qualityLabel: '480p', language: 'en' }),
  candidateOf('C', { qualityLabel: '4K', language: 'en', ...byTitle }),
  candidateOf('D', { qualityLabel: '4K', language: 'fr' }),
];

test('a stream found by number plays before one found by title, and a known language before others', () => {
  expect(ranked(abcd)).toBe('B A D C');
  const searching = abcd.toSorted((a, b) => compareWithinSource(a, b, byDefault));
  expect(searching.map(({ id }) => id).join(' ')).toBe('B D A C');
});

test('a title that only begins alike never plays before the one that is called so', () => {
  const upside = { ...byTitle, confidence: 0.85, qualityLabel: '4K', language: 'en' };
  expect(ranked([candidateOf('Upside', upside), candidateOf('Up', byTitle)])).toBe('Up Upside');
});

test('of streams that are only called alike the one that people chose plays, and no other unasked', () => {
  const alike = { ...byTitle, confidence: 0.85 };
  const streams = [candidateOf('A', alike), candidateOf('B', { ...alike, qualityLabel: '480p' })];
  const best = (...offered: readonly StreamCandidate[]) =>
    rankStreamCandidates(offered, byDefault, { id: 'A' }).recommended?.id;
  expect(best(...streams)).toBe('A');
  expect(best(...streams, candidateOf('C'))).toBe('C');
  expect(rankStreamCandidates(streams, byDefault).recommended).toBeUndefined();
});

const qualities = ['4K', '1080p', '720p', '480p', 'FHD', '1080p x264'].map((qualityLabel) =>
  candidateOf(qualityLabel, { qualityLabel }),
);

test.each<[NetworkKind[], Partial<AppSettings>, string]>([
  [['mobile'], {}, '720p 1080p FHD 480p 4K 1080p x264'],
  [['mobile', 'wifi'], {}, '1080p FHD 4K 720p 480p 1080p x264'],
  [['mobile'], { adaptiveStreaming: false }, '4K 1080p FHD 720p 480p 1080p x264'],
])('on a phone with %j and %j the qualities come as %s', (networks, changes, expected) => {
  const settings = {
    sortingRules: undefined,
    adaptiveStreaming: true,
    preferredAudioLanguageCode: undefined,
    ...changes,
  };
  const rules = rankingRulesFor(settings, 'mobile', networks);
  expect(ranked(qualities, { ...byDefault, rules })).toBe(expected);
});

test('only wishes without a value of their own follow the device and the preferred language', () => {
  const settings = {
    sortingRules: [
      { criterion: 'language' },
      { criterion: 'language', value: 'de' },
      { criterion: 'quality', value: '4K' },
      { criterion: 'fileSize' },
    ],
    adaptiveStreaming: true,
    preferredAudioLanguageCode: 'vf',
  } as const;
  const values = (surface: AppSurface | undefined, networks: readonly NetworkKind[]) =>
    rankingRulesFor(settings, surface, networks).map(({ value }) => value);
  expect(values('mobile', ['mobile'])).toEqual(['fr', 'de', '720p', 'small']);
  expect(values('tv', ['mobile'])).toEqual(['fr', 'de', '4K', undefined]);
  expect(values(undefined, [])).toEqual(['fr', 'de', '4K', undefined]);
});

test.each([
  ['uk', 'uk'],
  ['si', 'si'],
  ['be', 'be_by'],
  ['my', 'my_mm'],
  ['nb', 'no'],
  ['nn', 'no'],
  ['eng', 'en'],
  ['vf', 'fr'],
])('who prefers %j gets titles in %j', (code, language) => {
  expect(preferredLanguageOf(code)).toBe(language);
});

test.each<[CandidateRanking['rules'][number], string]>([
  [{ criterion: 'fileSize' }, 'large small unknown'],
  [{ criterion: 'fileSize', value: 'small' }, 'small large unknown'],
  [{ criterion: 'sourcePriority' }, 'unknown small large'],
  [{ criterion: 'confidence' }, 'small large unknown'],
])('%j gives %s', (rule, expected) => {
  const candidates = [
    candidateOf('large', { sizeBytes: 9, sourceId: 'gone', confidence: 0.5 }),
    candidateOf('small', { sizeBytes: 1, sourceId: 's2' }),
    candidateOf('unknown', { confidence: undefined }),
  ];
  expect(ranked(candidates, withRules(rule))).toBe(expected);
});

test('the next episode goes on in the language and the source of what plays', () => {
  const list = rankStreamCandidates(
    [
      ...abcd,
      candidateOf('E', { language: 'fr', sourceId: 's2' }),
      candidateOf('F', { multiLanguage: true, sourceId: 's2' }),
    ],
    withRules({ criterion: 'quality' }),
  );
  const going = (present: Parameters<typeof prioritize>[1]) =>
    prioritize(list, present)
      .candidates.map(({ id }) => id)
      .join(' ');
  expect(going({})).toBe('D A B E F C');
  expect(going({ language: 'fr', sourceId: 's2' })).toBe('E F D A B C');
  expect(going({ sourceId: 's2' })).toBe('E F D A B C');
  expect(going({ language: 'fr', sourceId: 's1' })).toBe('D E F A B C');
});

test('the next episode is one of the series that people chose, also where others are surer', () => {
  const chosen = { sourceId: 's1', seriesId: 7 };
  const list = rankStreamCandidates(
    [
      candidateOf('numbered', { language: 'en', seriesId: 8 }),
      candidateOf('chosen', { ...byTitle, ...chosen, confidence: 0.999, language: 'fr' }),
    ],
    byDefault,
    chosen,
  );
  const { recommended } = prioritize(list, { language: 'fr', sourceId: 's1' });
  expect(recommended?.id).toBe('chosen');
});

test('without streams nothing is recommended', () => {
  const { recommended, others } = rankStreamCandidates([], byDefault);
  expect([recommended, others]).toEqual([undefined, []]);
});
