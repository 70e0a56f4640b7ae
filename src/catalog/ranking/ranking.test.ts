/*
 * Pins down the order in which streams are offered, by ranking small hand-made lists and comparing
 * ids. Candidates go through rankStreamCandidates, in some tests through prioritize after it, and
 * are judged by the joined ids of the whole list or by the one that is recommended. The rankings
 * are plain objects derived from byDefault, so no provider, clock or store takes part. None of
 * them has failures, so putFailedLast hands the lists back as they were sorted. Module-level
 * candidates are shared between tests: ranking marks copies and leaves the originals as they are.
 */
import { expect, test } from 'vitest';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import type { NetworkKind } from '../../platform/host/device.ts';
import { preferredLanguageOf } from '../../titles/language/preferred_language.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { candidateOf } from '../candidates/testing/candidate_of.ts';
import type { ChosenStream } from './chosen_stream.ts';
import { type CandidateRanking, isHeardIn } from './compare_candidates.ts';
import { prioritize, rankStreamCandidates } from './rank_stream_candidates.ts';
import { rankingRulesFor } from './ranking_rules.ts';

/**
 * A viewer at a desk on wifi without settings of their own. Tests change one part by spreading
 * this object, so a new value here shifts the expected orders of many of them.
 */
const byDefault: CandidateRanking = {
  rules: rankingRulesFor(undefined, 'desktop', ['wifi']),
  locale: 'en',
  priorities: new Map([
    ['s1', 0],
    ['s2', 1],
  ]),
};

/**
 * Without a chosen stream nothing gets marked as wasChosen, so this shows the order for a title
 * that was never played.
 */
const ranked = (candidates: readonly StreamCandidate[], ranking = byDefault): string =>
  rankStreamCandidates(candidates, ranking)
    .candidates.map(({ id }) => id)
    .join(' ');

/**
 * The rules are replaced as a whole, not added to the default ones, while the locale and the
 * priorities stay. Their order matters: what is passed first is compared first.
 */
const withRules = (...rules: CandidateRanking['rules']): CandidateRanking => ({
  ...byDefault,
  rules,
});

/**
 * Full confidence makes a match by name as good as one by number. Tests that need a doubtful one
 * spread this and lower the confidence, mostly to 0.85.
 */
const byTitle = { matchKind: 'titleFallback', confidence: 1 } as const;
/**
 * Quality is set against language here: B has the right language in the lowest quality, D the
 * highest quality in a foreign language.
 */
const abcd = [
  candidateOf('A', { qualityLabel: '720p' }),
  candidateOf('B', { qualityLabel: '480p', language: 'en' }),
  candidateOf('C', { qualityLabel: '4K', language: 'en', ...byTitle }),
  candidateOf('D', { qualityLabel: '4K', language: 'fr' }),
];

test('what is called just like the title is as good as what has its number, and a known language comes first', () => {
  // C and B both speak English, so 4K beats 480p although C was found by its name alone. A tells
  // no language and follows, and D comes last in spite of its 4K.
  expect(ranked(abcd)).toBe('C B A D');
});

test('of streams that are called the same those of one source stay together, whichever answered first', () => {
  const called = (id: string, sourceName: string) => candidateOf(id, { label: 'Lamp', sourceName });
  // The order of arrival would give "1 2 3" and tear the two of Home apart. Both keep their own
  // order, 1 before 3, once the source has been compared.
  const answered = [called('1', 'Home'), called('2', 'Evening'), called('3', 'Home')];
  expect(ranked(answered)).toBe('2 1 3');
});

/**
 * Those that should lose have 4K and those that should win have 720p, and they are listed almost
 * back to front. So neither the quality nor the order given can bring about the expected result.
 */
const versions = [
  candidateOf('original', { language: 'de', qualityLabel: '4K' }),
  candidateOf('unknown subtitled', { isSubtitled: true, matchedTitle: 'lamp', qualityLabel: '4K' }),
  candidateOf('unknown', { qualityLabel: '4K' }),
  candidateOf('subtitled', { language: 'en', isSubtitled: true, qualityLabel: '4K' }),
  candidateOf('multi', { multiLanguage: true, languageSignal: 'explicit', qualityLabel: '720p' }),
  candidateOf('likely', { likelyLanguage: 'en', qualityLabel: '720p' }),
  candidateOf('spoken', { language: 'en', qualityLabel: '720p' }),
];

test('a language is rather heard than read, and rather read than another one heard', () => {
  // Commas show where an id ends, as "unknown subtitled" has a blank of its own. They become
  // blanks since ranked joins the ids with these.
  const order = 'spoken,multi,likely,subtitled,unknown,unknown subtitled,original';
  expect(ranked(versions)).toBe(order.replaceAll(',', ' '));
});

test('who can hardly hear their language in films gets it read before what may lack it', () => {
  // Quality comes second, so the 4K of "unknown" can't lift it. With English wanted, the test
  // before this one has "multi" ahead of "subtitled"; for Arabic the two change places.
  const arabic = withRules({ criterion: 'language', value: 'ar' }, { criterion: 'quality' });
  const multi = { multiLanguage: true, languageSignal: 'explicit' } as const;
  const some = [
    candidateOf('unknown', { qualityLabel: '4K' }),
    candidateOf('multi', multi),
    candidateOf('subtitled', { language: 'ar', isSubtitled: true }),
    candidateOf('spoken', { language: 'ar' }),
  ];
  expect(ranked(some, arabic)).toBe('spoken subtitled multi unknown');
});

test.each([
  ['fr', false],
  ['ar', true],
])('nobody looks on for a version dubbed in %j: %s', (language, isEnough) => {
  // The answer matters beyond this test: putFailedLast asks isHeardIn whether two streams speak
  // alike, which decides how far one that may fail falls back.
  expect(isHeardIn(candidateOf('subtitled', { language, isSubtitled: true }), language)).toBe(
    isEnough,
  );
});

test('a subtitled stream of an addon is as good as the others, which tell no language', () => {
  // No matchedTitle here, unlike "unknown subtitled" among the versions, which comes behind
  // "unknown" at the same 4K. Without it the subtitles cost nothing, and 4K beats 720p.
  const subtitled = candidateOf('subtitled', { isSubtitled: true, qualityLabel: '4K' });
  expect(ranked([candidateOf('unknown', { qualityLabel: '720p' }), subtitled])).toBe(
    'subtitled unknown',
  );
});

test("what is not there in the wanted language plays in the viewer's own, else in English", () => {
  const wanted = { criterion: 'language', value: 'it' } as const;
  const italian = withRules(wanted, { criterion: 'quality' });
  const some = [
    candidateOf('albanian', { language: 'sq', qualityLabel: '4K' }),
    candidateOf('read', { language: 'en', isSubtitled: true }),
    candidateOf('english', { language: 'en', qualityLabel: '720p' }),
    candidateOf('unknown'),
  ];
  // Nothing is known to be Italian. What tells no language comes first, then English as the
  // locale, heard before read, and the 4K in Albanian last.
  expect(ranked(some, italian)).toBe('unknown english read albanian');
  // The locale alone changes: Albanian moves ahead of English, but not ahead of what tells no
  // language.
  expect(ranked(some, { ...italian, locale: 'sq' })).toBe('unknown albanian english read');
  expect(ranked(some, withRules({ criterion: 'quality' }))).toBe('albanian english read unknown');
  // A second language rule does what the locale did above: the order is the same, though the
  // locale is still English.
  const orAlbanian = withRules(wanted, { criterion: 'language', value: 'sq' });
  expect(ranked(some, orAlbanian)).toBe('unknown albanian english read');
});

test('who wants no language first gets the versions by their names', () => {
  const some = versions.filter(({ id }) => id === 'multi' || id === 'spoken');
  // Both are 720p and go in with "spoken" first, so a sort that left equals where they were would
  // fail here.
  expect(ranked(some.toReversed(), withRules({ criterion: 'quality' }))).toBe('multi spoken');
});

test('a title that only begins alike never plays before the one that is called so', () => {
  // Upside has both 4K and the viewer's language, Up has neither: a confidence of 0.85 against 1
  // has to outweigh the two together.
  const upside = { ...byTitle, confidence: 0.85, qualityLabel: '4K', language: 'en' };
  expect(ranked([candidateOf('Upside', upside), candidateOf('Up', byTitle)])).toBe('Up Upside');
});

test('of streams that are only called alike the one that people chose plays, and no other unasked', () => {
  const alike = { ...byTitle, confidence: 0.85 };
  const streams = [candidateOf('A', alike), candidateOf('B', { ...alike, qualityLabel: '480p' })];
  const best = (...offered: readonly StreamCandidate[]) =>
    rankStreamCandidates(offered, byDefault, { id: 'A' }).recommended?.id;
  // A is found by its id, as it has no offer, and gets marked as chosen. That makes it fit to be
  // recommended despite its 0.85.
  expect(best(...streams)).toBe('A');
  // C isn't a match by name alone, so it goes before even the chosen one.
  expect(best(...streams, candidateOf('C'))).toBe('C');
  expect(rankStreamCandidates(streams, byDefault).recommended).toBeUndefined();
});

test('another series that has the number of the one that was begun since is none the surer', () => {
  const ofSeries = { ...byTitle, seriesId: 1 };
  // The series is known from this version alone, as the chosen stream below names none itself. So
  // chosenAmong finds nothing and isOfBegun is asked, which wants a sure title besides the same
  // number: a reused number can't vouch for a doubtful one.
  const begun = { ...StreamCandidate.version(candidateOf('', ofSeries)), keptAt: 1 };
  const other = candidateOf('Files', { ...ofSeries, confidence: 0.85 });
  const chosen = { id: '', isGone: true, version: begun, bond: 'unasked' } as const;
  expect(rankStreamCandidates([other], byDefault, chosen).recommended).toBeUndefined();
});

/**
 * The label serves as the id, too. In each expected order FHD stands right behind 1080p, as its
 * equal that was listed later, and "1080p x264" comes last.
 */
const qualities = ['4K', '1080p', '720p', '480p', 'FHD', '1080p x264'].map((qualityLabel) =>
  candidateOf(qualityLabel, { qualityLabel }),
);

// The orders fit steps away from a wished quality, the better one first at equal steps. With 720p
// wished for, 1080p and FHD are one step up, 480p is one down and 4K two up. Wifi beside mobile
// data raises the wish to 1080p, and without adaptive streaming the highest comes first.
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
  // A phone on mobile data turns the 4K into 720p and asks for small files, while the "de" with
  // its own value stays. The first language has none and takes "fr" from the preferred "vf".
  expect(values('mobile', ['mobile'])).toEqual(['fr', 'de', '720p', 'small']);
  // Mobile data alone changes nothing: on a television the 4K stays and the file size has no
  // value.
  expect(values('tv', ['mobile'])).toEqual(['fr', 'de', '4K', undefined]);
  expect(values(undefined, [])).toEqual(['fr', 'de', '4K', undefined]);
});

// Some codes stay as they are, some get a region, and some fall together: "nb" and "nn" both end
// as "no".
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
  // Each stream lacks something: "large" has a source without a priority, "unknown" has no size
  // and an explicitly undefined confidence. What is missing comes last under its rule, and for
  // sizes it does so in either direction.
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
    prioritize(list, present, byDefault)
      .candidates.map(({ id }) => id)
      .join(' ');
  // Nothing is known of what plays, so the language and the source add nothing to any distance.
  // The sort is stable and leaves the ranked order.
  expect(going({})).toBe('C D A B E F');
  // Distances add 2 for another language and 1 for another source. E and F have 0, D has the
  // language but not the source and gets 1, and C, A and B get 3. Equals keep the order of the
  // list before.
  expect(going({ language: 'fr', sourceId: 's2' })).toBe('E F D C A B');
  expect(going({ sourceId: 's2' })).toBe('E F C D A B');
  // D now has both and gets 0. E and F get 1 for their source, and the rest 2 for their language:
  // the language weighs more than the source.
  expect(going({ language: 'fr', sourceId: 's1' })).toBe('D E F C A B');
});

test('what may be a notice of the addon that plays is no next episode', () => {
  // Both offeredAt and likelyEnglish are declared further down. That works inside a test, which
  // runs once the whole module has been evaluated; in a table of test.each up here it would throw.
  const notice = offeredAt(0, { sourceId: 's2' }, { notice: 2 });
  const list = rankStreamCandidates([notice, offeredAt(1, likelyEnglish)], byDefault);
  // A possible notice gets the same 1 as a stream of another source, so being of s2 is no
  // advantage to it.
  expect(prioritize(list, { sourceId: 's2' }, byDefault).recommended?.id).toBe('stremio:x:1');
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
  // The numbered one gets 2 for its language and 0.5 for being of another series than the chosen
  // one, 2.5 in all. The chosen one gets 0, as isOfWatchedSeries spares it the doubt about its
  // name; a doubt of only 1 would count 4 and lose.
  const { recommended } = prioritize(list, { language: 'fr', sourceId: 's1' }, byDefault);
  expect(recommended?.id).toBe('chosen');
});

const versionOf = (candidate: StreamCandidate) => StreamCandidate.version(candidate);
const inEnglish = candidateOf('EN', { language: 'en' });
const inFrench = candidateOf('FR', { language: 'fr', qualityLabel: '720p' });
const read = candidateOf('VOSTFR', { language: 'fr', isSubtitled: true, qualityLabel: '4K' });
const elsewhere = candidateOf('FR of s2', { language: 'fr', qualityLabel: '4K', sourceId: 's2' });
const offered = [inEnglish, elsewhere, inFrench, read];
/**
 * The French version under a label that nothing on offer has: its language and quality are known,
 * but no stream is written like it.
 */
const unfound = { ...versionOf(inFrench), label: 'X' };

test.each<[string, ChosenStream, string]>([
  ['the same stream', { id: 'FR', version: versionOf(inFrench) }, 'FR FR of s2 EN VOSTFR'],
  ['what is only read', { id: 'VOSTFR', version: versionOf(read) }, 'VOSTFR EN FR of s2 FR'],
  ['what speaks so while it is not found', { id: 'X', version: unfound }, 'FR'],
  ['as usual if it is gone', { id: 'X', isGone: true, version: unfound }, 'EN'],
  [
    'as usual if its source is off',
    { id: 'X', version: versionOf(candidateOf('X', { sourceId: 's3' })) },
    'EN',
  ],
])('a film that was watched goes on with %s', (_what, chosen, expected) => {
  // Only the beginning is compared, so a row names as much of the order as matters to it. "FR" is
  // met by "FR of s2" as well: that row asks for the language, not for one file.
  const { candidates } = rankStreamCandidates(offered, byDefault, chosen);
  expect(candidates.map(({ id }) => id).join(' ')).toMatch(new RegExp(`^${expected}`));
});

test('what was begun in 4K at home goes on in its language, but not in 4K over mobile data', () => {
  const large = candidateOf('4K', { language: 'fr', qualityLabel: '4K' });
  // The rules and savesData are set separately here, while candidateRankingProvider derives both
  // from the same surroundings. Changing one alone would describe a device that it never yields.
  const onTheWay = {
    ...byDefault,
    rules: rankingRulesFor(undefined, 'mobile', ['mobile']),
    savesData: true,
  };
  const best = (ranking: CandidateRanking, savesData?: boolean) =>
    rankStreamCandidates([inEnglish, large, inFrench], ranking, {
      id: '4K',
      version: versionOf(large),
      savesData,
    }).recommended?.id;
  // At home the very stream goes on. On the way its language is kept, and the French one in 720p
  // takes its place.
  expect([best(byDefault), best(onTheWay)]).toEqual(['4K', 'FR']);
  // Unless it was chosen there.
  expect(best(onTheWay, true)).toBe('4K');
});

test('a film that is only called alike comes before others only if it was chosen by hand', () => {
  const alike = candidateOf('Upside', { ...byTitle, confidence: 0.85 });
  const best = (chosen?: ChosenStream) =>
    rankStreamCandidates([alike, inFrench], byDefault, chosen).recommended?.id;
  const chosen = { id: alike.id, version: versionOf(alike) };
  // A choice without a bond counts as made by hand. One that started unasked leaves the order as
  // if nothing had been played.
  expect([best(), best({ ...chosen, bond: 'unasked' }), best(chosen)]).toEqual([
    'FR',
    'FR',
    'Upside',
  ]);
});

const english = candidateOf('EN 720p', { language: 'en', qualityLabel: '720p' });
const english4K = candidateOf('EN 4K', { language: 'en', qualityLabel: '4K', sourceId: 's2' });
const german = candidateOf('DE 4K', { language: 'de', qualityLabel: '4K' });
/**
 * Spanish has the lowest quality of these, so it can come first for its language only.
 */
const spanish = candidateOf('ES', { language: 'es', qualityLabel: '480p' });
const spanishRead = candidateOf('VOSE', { language: 'es', isSubtitled: true });
const spanishAlike = candidateOf('ES Upside', { ...byTitle, confidence: 0.85, language: 'es' });

// What is kept of the choice differs by row. Chosen here, the very stream goes on, although there
// is a 4K one; with the bond "spoken", or when data was being saved, English stays but the better
// quality wins. What started unasked yields to Spanish, unless that is merely read or belongs to a
// doubtful title.
test.each<[string, string, Partial<ChosenStream>, readonly StreamCandidate[]]>([
  ['was chosen here', 'EN 720p', {}, [spanish]],
  ['was chosen on another device', 'EN 4K', { bond: 'spoken' }, [spanish]],
  ['was chosen while every byte counted', 'EN 4K', { savesData: true }, [spanish]],
  ['started unasked', 'ES', { bond: 'unasked' }, [spanish]],
  ['is all there is to hear', 'EN 4K', { bond: 'unasked' }, [spanishRead, spanishAlike]],
])('where English %s, a Spaniard goes on with "%s"', (_how, expected, how, others) => {
  const inSpanish = withRules({ criterion: 'language', value: 'es' }, { criterion: 'quality' });
  const chosen = { id: english.id, version: versionOf(english), ...how };
  const all = [german, ...others, english4K, english];
  expect(rankStreamCandidates(all, inSpanish, chosen).recommended?.id).toBe(expected);
});

test('who wants no language first goes on in that of what started unasked', () => {
  const chosen = { version: versionOf(english), bond: 'unasked' } as const;
  const anyLanguage = withRules({ criterion: 'quality' });
  const best = (before?: ChosenStream) =>
    rankStreamCandidates([english, german], anyLanguage, before).recommended?.id;
  // The 4K in German wins by its quality. With no language rule to go against, even what started
  // unasked is enough to keep English.
  expect([best(), best(chosen)]).toEqual(['DE 4K', 'EN 720p']);
});

test('an addon calls its streams by their places: one that people go on with is known by its name', () => {
  const at = (place: number, label: string) =>
    candidateOf(`stremio:x:${place}`, {
      label,
      mediaKind: 'episode',
      offer: { place, mustBeFetched: false },
    });
  // The id names the second place, which in both lists below belongs to another stream.
  // chosenAmong ignores ids where there is an offer and compares the source and what is written.
  const chosen = { id: 'stremio:x:1', isGone: true, version: versionOf(at(1, 'Server B 👤 12')) };
  const best = (...labels: readonly string[]) =>
    rankStreamCandidates(
      labels.map((label, place) => at(place, label)),
      byDefault,
      chosen,
    ).recommended?.label;
  // Without numbers "Server B 👤 12" and "Server B 👤 7" leave the same text, while "12p" leaves a
  // "p". So the third is wholly written as the chosen one, and the second isn't, despite its
  // place.
  expect(best('Server A', 'Server B 👤 12p', 'Server B 👤 7')).toBe('Server B 👤 7');
  expect(best('Server A', 'Server C')).toBe('Server A');
});

/**
 * Labels count down while places count up: place 0 is "Server 9", place 1 "Server 8". Sorting by
 * name would thus reverse the addon's order and be noticed. What is in "more" goes into the offer,
 * while "values" replace the fields of the candidate itself.
 */
const offeredAt = (place: number, values: Parameters<typeof candidateOf>[1] = {}, more = {}) =>
  candidateOf(`stremio:x:${place}`, {
    label: `Server ${9 - place}`,
    qualityLabel: '1080p',
    offer: { place, mustBeFetched: false, ...more },
    ...values,
  });
const likelyEnglish = {
  languages: new Set(['en']),
  languageSignal: 'neutral',
  qualityLabel: '4K',
} as const;

test('an addon knows best which of its equal streams comes first, but not what must be fetched', () => {
  const late = offeredAt(0, { language: 'en', qualityLabel: '4K' }, { mustBeFetched: true });
  const foreign = offeredAt(3, { language: 'sq' });
  const all = [foreign, offeredAt(2, { language: 'en' }), offeredAt(1, { language: 'en' }), late];
  // They go in by falling places. The two in English follow the addon's order, the Albanian one
  // comes behind them, and the one that must be fetched is last despite its first place and 4K.
  expect(ranked(all)).toBe('stremio:x:1 stremio:x:2 stremio:x:3 stremio:x:0');
  const alike = candidateOf('Upside', { ...byTitle, confidence: 0.85, language: 'en' });
  // Having to be fetched is still better than a doubtful title.
  expect(ranked([alike, late])).toBe('stremio:x:0 Upside');
});

test.each<[string, string, CandidateRanking]>([
  ['an Englishman', 'EN stremio:x:1 stremio:x:0 stremio:x:2', byDefault],
  ['one whose panel tells none', 'any stremio:x:1 stremio:x:0 stremio:x:2', byDefault],
  [
    'a German',
    'any stremio:x:1 stremio:x:0 stremio:x:2',
    withRules({ criterion: 'language', value: 'de' }, { criterion: 'quality' }),
  ],
])("what an addon leaves open takes the place of no panel's film for %s", (_, order, ranking) => {
  // The expected order tells which stream of a panel takes part: one in English, or one that names
  // no language.
  const own = order.startsWith('EN') ? candidateOf('EN', { language: 'en' }) : candidateOf('any');
  const offers = [
    offeredAt(0, { language: 'en' }),
    offeredAt(1, likelyEnglish),
    // Made for others, who hear their own language first.
    offeredAt(2, { languages: new Set(['hi', 'en']), languageSignal: 'explicit' }),
  ];
  expect(ranked([...offers, own], ranking)).toBe(order);
});

test("an addon's film is the same file on another day, and an episode of the same group", () => {
  const film = offeredAt(1, { language: 'en', label: 'Lamp 👤 1.2k' }, { file: 'Lamp.2019.mkv' });
  const again = (id: string, offers: readonly StreamCandidate[], before: StreamCandidate) =>
    rankStreamCandidates(offers, byDefault, { id, isGone: true, version: versionOf(before) })
      .recommended?.id;
  const better = offeredAt(0, { language: 'en', qualityLabel: '4K' });
  // Another id and another count of 980 instead of 1.2k, but the same file. It has to win against
  // an English stream in 4K that holds an earlier place.
  const renamed = { ...film, id: 'stremio:x:7', label: 'Lamp 👤 980' };
  expect(again(film.id, [better, renamed], film)).toBe('stremio:x:7');

  const episode = { language: 'en', mediaKind: 'episode' } as const;
  const first = offeredAt(1, episode, { group: 'g' });
  const second = offeredAt(4, episode, { group: 'g' });
  // This one has the id of the first episode but another label and group, so going by the id would
  // pick it over the one of group "g".
  const other = offeredAt(1, { ...episode, label: 'Server X' }, { group: 'h' });
  const others = [better, other, offeredAt(2, { language: 'fr' })];
  expect(again(first.id, [...others, second], first)).toBe('stremio:x:4');
  // Else the picture counts that was chosen, whoever has it.
  expect(again(first.id, others, first)).toBe('stremio:x:1');
  const ofPanel = candidateOf('EN', { language: 'en', sourceId: 's2', qualityLabel: '1080p' });
  // The kept episode was in 1080p, so a panel's stream in 1080p is preferred to the addon's own in
  // 4K.
  expect(again(first.id, [better, ofPanel], first)).toBe('EN');
});

test("a German's own film comes before an addon's larger one, and that before one that tells no language", () => {
  const ranking = withRules({ criterion: 'language', value: 'de' }, { criterion: 'quality' });
  const offers = [offeredAt(0, { language: 'de', qualityLabel: '4K' }), candidateOf('any')];
  expect(ranked([...offers, candidateOf('DE', { language: 'de' })], ranking)).toBe(
    'DE stremio:x:0 any',
  );
});

test('where people read, an addon that tells nothing offers no better film than one in English', () => {
  const dutch = withRules({ criterion: 'language', value: 'nl' }, { criterion: 'quality' });
  const offers = [offeredAt(0, { qualityLabel: '480p' }), offeredAt(1, likelyEnglish)];
  // The first tells no language and is 480p, the second is probably English in 4K. Neither its
  // earlier place nor the chance of being Dutch helps the first.
  expect(ranked(offers, dutch)).toBe('stremio:x:1 stremio:x:0');
});

test.each([
  ['before addons told languages', 'Q 4K - Lamp.2019 👤 12', { language: 'de' }],
  ['before they had descriptions', 'Q 4K', { language: 'de' }],
  ['by a file that tells none', 'Lamp.mkv', {}],
])("an addon's film that was kept %s is still known", (_, label, values) => {
  // Without an "about", the label stands for it, and isWrittenAs accepts a stream that has all of
  // its words. "Q 4K" is kept as Q and 4K, both of which are in the longer label offered now.
  const version = { language: '', isSubtitled: false, sourceId: 's1', label };
  const own = { label: 'Q 4K - Lamp.2019 👤 14', ...values };
  const offers = [offeredAt(0, { language: 'en' }), offeredAt(3, own, { file: 'Lamp.mkv' })];
  const list = rankStreamCandidates(offers, byDefault, { id: 'gone', isGone: true, version });
  expect(list.recommended?.id).toBe('stremio:x:3');
});

test('once a panel was read anew, its series goes on in the same version all the same', () => {
  const of = (id: string, seriesId: number, language?: string) =>
    candidateOf(id, { mediaKind: 'episode', seriesId, language });
  // The old id is gone, and the series number is given in the version alone, so isOfBegun has to
  // find the episode.
  const best = (present: StreamCandidate) =>
    rankStreamCandidates([of('EN 2', 1, 'en'), of('FR 2', 2, 'fr'), of('Any 2', 3)], byDefault, {
      id: present.id,
      isGone: true,
      version: versionOf(present),
    }).recommended?.id;
  expect(best(of('FR 1', 2, 'fr'))).toBe('FR 2');
  // Nothing but the series number can lead here: the kept version names no language, and the
  // viewer's locale speaks for "EN 2".
  expect(best(of('Any 1', 3))).toBe('Any 2');
});

test('without streams nothing is recommended', () => {
  // With no candidates putFailedLast finds no failure among none and returns the empty list at
  // once.
  const { recommended, others } = rankStreamCandidates([], byDefault);
  expect([recommended, others]).toEqual([undefined, []]);
});
