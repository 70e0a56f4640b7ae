import type { SortingRule } from '../../core/settings/sorting_rule.ts';
import { isMostlyHeard } from '../../titles/language/dubbed_languages.ts';
import { matchRank, mayBeNotice, readinessRank } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { KnownFailures } from './known_failures.ts';

const UNLISTED_PRIORITY = 999;
const QUALITY_RANKS: Readonly<Record<string, number>> = {
  '4k': 4,
  '2160p': 4,
  uhd: 4,
  '1080p': 3,
  fhd: 3,
  '720p': 2,
  '480p': 1,
};

/** What the order of streams depends on, besides the streams. */
export interface CandidateRanking {
  readonly rules: readonly SortingRule[];
  /** The viewer's own language: what a language rule wants when it names none, and what suits them next. */
  readonly locale: string;
  /** The places of the sources in the user's order, by id. */
  readonly priorities: ReadonlyMap<string, number>;
  /** Every byte counts on this network. */
  readonly savesData?: boolean;
  readonly failures?: KnownFailures;
}

type SpokenStream = Pick<
  StreamCandidate,
  'languages' | 'multiLanguage' | 'isSubtitled' | 'likelyLanguage'
>;

/** Decides what plays and in which order the others are offered. */
export function compareStreamCandidates(
  a: StreamCandidate,
  b: StreamCandidate,
  ranking: CandidateRanking,
): number {
  let order = readinessRank(a) - readinessRank(b) || matchRank(a) - matchRank(b);
  for (const rule of ranking.rules) {
    order ||= compareByRule(rule, a, b, ranking);
  }
  // One of several languages has to be chosen yet.
  if (wantedLanguage(ranking)) order ||= Number(a.multiLanguage) - Number(b.multiLanguage);
  order ||= Number(isReadByOthers(a, ranking)) - Number(isReadByOthers(b, ranking));
  // Of two series with one name the one that people are in.
  order ||= Number(isOfWatchedSeries(b)) - Number(isOfWatchedSeries(a));
  return order || compareEquals(a, b, ranking);
}

/** What the viewer would rather hear; none for whom no language comes first. */
export function wantedLanguage({ rules, locale }: CandidateRanking): string | undefined {
  const rule = rules.find(({ criterion }) => criterion === 'language');
  return rule && (rule.value ?? locale);
}

export function matchesLanguage(
  { multiLanguage, languages }: SpokenStream,
  language: string | undefined,
): boolean {
  return Boolean(language) && (multiLanguage || languages.has(language!));
}

/** The same, unless that language is only read: then most viewers would rather have another version. */
export function isHeardIn(candidate: SpokenStream, language = ''): boolean {
  if (candidate.isSubtitled && isMostlyHeard(language)) return false;
  return matchesLanguage(candidate, language) || isLikelyIn(candidate, language);
}

function isLikelyIn({ likelyLanguage }: SpokenStream, language: string | undefined): boolean {
  return likelyLanguage !== undefined && likelyLanguage === language;
}

function isReadByOthers({ offer }: StreamCandidate, ranking: CandidateRanking): boolean {
  const { readers } = offer ?? {};
  return readers !== undefined && ![wantedLanguage(ranking), ranking.locale].includes(readers);
}

/** An addon knows best in which order to offer them. */
function compareEquals(
  a: StreamCandidate,
  b: StreamCandidate,
  { priorities }: CandidateRanking,
): number {
  if (!a.offer && !b.offer) return compareTexts(nameOf(a), nameOf(b));
  if (!a.offer || !b.offer) return a.offer ? 1 : -1;
  const byUser = priorityOf(a, priorities) - priorityOf(b, priorities);
  return byUser || compareTexts(a.sourceId, b.sourceId) || a.offer.place - b.offer.place;
}

function nameOf({ label, sourceName }: StreamCandidate): string {
  return `${label}\n${sourceName}`.toLowerCase();
}

function priorityOf(
  candidate: StreamCandidate,
  priorities: CandidateRanking['priorities'],
): number {
  const priority = priorities.get(candidate.sourceId) ?? UNLISTED_PRIORITY;
  return mayBeNotice(candidate) ? priority + UNLISTED_PRIORITY : priority;
}

export function isOfWatchedSeries({ wasChosen = false, seriesId }: StreamCandidate): boolean {
  return wasChosen && seriesId !== undefined;
}

function compareByRule(
  rule: SortingRule,
  a: StreamCandidate,
  b: StreamCandidate,
  { rules, locale, priorities }: CandidateRanking,
): number {
  const { criterion, value } = rule;
  switch (criterion) {
    case 'language': {
      const language = value ?? locale;
      const isLast = rules.findLast((each) => each.criterion === 'language') === rule;
      const next = isLast ? locale : undefined;
      return languageRank(a, language, next) - languageRank(b, language, next);
    }
    case 'quality':
      return compareQualities(qualityRank(a.qualityLabel), qualityRank(b.qualityLabel), value);
    case 'fileSize':
      return compareSizes(a.sizeBytes, b.sizeBytes, value === 'small');
    case 'sourcePriority':
      return priorityOf(a, priorities) - priorityOf(b, priorities);
    case 'confidence':
      return (b.confidence ?? 0) - (a.confidence ?? 0);
  }
}

/**
 * A stream that tells no language may well be in the wanted one, but no addon's takes the place of a source's own. Where
 * nothing else tells what suits the viewer next, their own language is given, too.
 */
function languageRank(candidate: StreamCandidate, language: string, locale?: string): number {
  const rank = ownLanguageRank(candidate, language);
  if (rank !== undefined) return rank;
  const { languageSignal, offer, languages } = candidate;
  // Where people read, what tells none is as good as what is in English, and so is what may be no film.
  const isForeign = languages.size > 0 || !isMostlyHeard(language) || Boolean(offer?.notice);
  if (languageSignal === 'explicit' || (offer && isForeign)) {
    return 5 + foreignRank(candidate, locale);
  }
  return offer || isLikelyOnlyRead(candidate, language) ? 4 : 3;
}

/** Below 4: heard comes before likely heard, and that before read; none for another language or an unknown one. */
function ownLanguageRank(candidate: StreamCandidate, language: string): number | undefined {
  if (candidate.offer) return ownLanguageRankOfAddon(candidate, language);
  if (isLikelyIn(candidate, language)) return 1;
  const { isSubtitled = false, multiLanguage, languageSignal } = candidate;
  const isMostlyRead = !isMostlyHeard(language);
  const isTold = languageSignal === 'explicit' || (isMostlyRead && isSubtitled);
  if (!isTold || !matchesLanguage(candidate, language)) return undefined;
  // "MULTI" hardly ever has Greek or Arabic.
  return isSubtitled || (isMostlyRead && multiLanguage) ? 2 : 0;
}

/** Behind what a source has of its own in that language and, if it's but a guess, behind what tells none there. */
function ownLanguageRankOfAddon(candidate: StreamCandidate, language: string): number | undefined {
  const { languages, isSubtitled = false } = candidate;
  const place = [...languages].indexOf(language);
  const isEnglish = language === 'en';
  const isLikely = isLikelyIn(candidate, language) || (isEnglish && languages.size === 0);
  if (place < 0 && !isLikely) return undefined;
  if (isSubtitled) return 3.8;
  // Made for others, who hear their own language first.
  if (isEnglish && place > 0) return 3.5;
  // What is in English seldom says so: whether it does tells nothing.
  return isLikely || isEnglish ? 3.2 : 1.5;
}

/** Between 0 and 1: who prefers another language still understands their own, and most people English. */
function foreignRank(candidate: StreamCandidate, locale: string | undefined): number {
  if (locale === undefined) return 0;
  const rank = ownLanguageRank(candidate, locale) ?? 4 + (ownLanguageRank(candidate, 'en') ?? 4);
  return rank / 9;
}

/** Those of addons tell hardly anything, so that the others are as likely in a foreign language. */
function isLikelyOnlyRead({ isSubtitled, matchedTitle }: StreamCandidate, language: string) {
  const isOfAddon = matchedTitle === undefined;
  return isSubtitled === true && !isOfAddon && isMostlyHeard(language);
}

export function qualityRank(label = ''): number {
  return QUALITY_RANKS[label.toLowerCase()] ?? 0;
}

/** The one closer to the target first, else the better one. */
function compareQualities(a: number, b: number, target: string | undefined): number {
  const wanted = target === undefined ? undefined : qualityRank(target);
  const closer = wanted === undefined ? 0 : Math.abs(a - wanted) - Math.abs(b - wanted);
  return closer || b - a;
}

/** Unknown sizes come last. */
function compareSizes(a: number | undefined, b: number | undefined, smallFirst: boolean): number {
  if (a === undefined || b === undefined) return Number(a === undefined) - Number(b === undefined);
  return smallFirst ? a - b : b - a;
}

function compareTexts(a: string, b: string): number {
  return a < b ? -1 : Number(a > b);
}
