import { foldStyledLetters } from '../../../core/letters/styled_letters.ts';
import { languagesOfName } from '../../../titles/language/group_language.ts';
import { languagesInGroup, piecesOf, tagsInGroup } from '../../../titles/language/group_tags.ts';
import { leadingTitleTag } from '../../../titles/language/language_tags.ts';
import { GROUP_WORDS } from '../../../titles/words/language_words.ts';
import { languageWords } from '../../../titles/words/word_tables.ts';
import { isVersionWord } from '../../catalog/plain_channel_name.ts';
import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';

/** What tells countries of one language apart, by the ends of guide ids. */
const COUNTRIES = languageWords({
  at: 'aut austria osterreich autriche',
  be: 'bel belgium belgique belgie belgien',
  ch: 'sui che switzerland schweiz suisse svizzera',
  de: 'ger deu germany deutschland allemagne alemania germania',
  fr: 'fra france francia frankreich',
  it: 'ita italy italia italie italien',
  es: 'esp spa spain espana espagne spanien spagna',
  // As a tag "ar" is Arabic.
  argentina: 'arg',
  cl: 'chl chile',
  co: 'col colombia',
  mx: 'mex mexico',
  pt: 'por prt portugal',
  br: 'bra brazil brasil bresil',
  uk: 'gb gbr eng england kingdom',
  us: 'usa states',
  ie: 'irl ireland',
  au: 'aus australia',
  ca: 'can canada',
  in: 'ind india inde indien',
});
/** Regions where channels of more countries stand together than films do. */
const REGIONS = languageWords({
  'sr hr bs sl mk': 'ex yu exyu',
  'sr hr bs sl mk sq bg el ro': 'balkan',
});
/** Most of them are also small words of some language: "de", "en", "la". */
const MAX_TAG_LENGTH = 3;
const NUMBER = /^\d+$/;
/** "UK| SPANISH LA LIGA" and "UK| FRENCH MOTO GP" are shown in English. */
const COMPETITION = /\b(?:league|(?:bundes)?liga|ligue|serie a|cup|open|gp|grand prix)\b/;
/** "EN DIRECT" isn't English. */
const BEFORE_LIVE = /(?<!\p{L})[eiî]n (?=direct|diretta|vivo)/giu;
/** Who shows the "FRENCH OPEN" may be from anywhere, but the channel "GR OPEN TV" is Greek. */
const BEFORE_EVENT = /\p{L}+ (?=(?:open|gp|grand prix)\b)/giu;

/** Where a channel is from. */
export interface ChannelHome {
  readonly countries: readonly string[];
  readonly languages: readonly string[];
}

/** How near two channels are, the nearest the highest. */
export const COUNTRYMAN = 3;
export const SPEAKS_ALIKE = 2;
export const UNKNOWN = 1;
export const FOREIGN = 0;

/** Where these texts say that a channel is from, except for the words that are its name: "La 7", "Italia 1". */
export function homeIn(text: string, nameWords: readonly string[]): ChannelHome {
  const words = normalizeGuideName(text)
    .split(' ')
    .filter((word) => !nameWords.includes(word) && tellsHome(word));
  const [first = [], ...others] = words.map(languagesOf);
  const besideIt = others.flat();
  // "BE ▸ FR" is the part of Belgium that speaks French.
  const spoken = first.filter((language) => besideIt.includes(language));
  return first.length > 1 && spoken.length > 0
    ? { countries: countriesOf(words[0]!), languages: spoken }
    : { countries: words.flatMap(countriesOf), languages: [...first, ...besideIt] };
}

/** Whether a word may be a tag: "uk", "exyu". Others belong to the name: "France 2", "Show Türk". */
export function isCountryTag(word: string): boolean {
  return (word.length <= MAX_TAG_LENGTH || word === 'exyu') && tellsHome(word);
}

/** Whether a word is the whole name of a country or language, no tag: "english", "france". */
export function isCountryOrLanguage(word: string): boolean {
  return word.length > MAX_TAG_LENGTH && tellsHome(word);
}

export function nearnessOf(home: ChannelHome, other: ChannelHome): number {
  if (other.countries.length === 0) return UNKNOWN;
  if (other.countries.some((country) => home.countries.includes(country))) return COUNTRYMAN;
  if (!shareLanguage(home, other)) return FOREIGN;
  // Where only a language is told, all who speak it are at home.
  return home.countries.length === 0 ? COUNTRYMAN : SPEAKS_ALIKE;
}

/** What the name of a group says of its channels. */
interface Group {
  readonly name: string;
  readonly tags: string;
  /** Those that may be tags: "uk" of "GENERAL UK". */
  readonly words: string;
  /** Of the first tag. */
  readonly home: ChannelHome;
  /** Whom its channels are for, where they live abroad: "US| LATINO". */
  readonly peopleAbroad?: ChannelHome;
}

/** Playlists list the channels of a group one after the other. */
let last: Group | undefined;

function groupOf({ groupName = '' }: EpgChannelRef): Group {
  if (last?.name !== groupName) last = readGroup(groupName);
  return last;
}

function readGroup(name: string): Group {
  const text = textOfHome(name).replace(BEFORE_EVENT, '');
  const tags = tagsOf(text);
  const home = homeIn(tags.replace(/ .*/, ''), []);
  const speakers = { countries: [], languages: languagesNamedIn(name) };
  const areAbroad = speakers.languages.length > 0 && !shareLanguage(home, speakers);
  const words = countryWordsIn(text);
  return { name, tags, words, home, peopleAbroad: areAbroad ? speakers : undefined };
}

/** Where a live channel is from for certain, the likeliest first; none where nothing tells a country. */
export function homesOf(
  channel: EpgChannelRef,
  nameWords: readonly string[],
): readonly ChannelHome[] {
  const home = homeOf(channel, nameWords);
  if (!home) return [];
  const { peopleAbroad, home: homeOfGroup } = groupOf(channel);
  if (!peopleAbroad || nearnessOf(home, homeOfGroup) !== COUNTRYMAN) return [home];
  // "CANAL 5" and "US: CANAL 5" among "US| LATINO"; but "tudn.us" is American, if the guide has that.
  return [homeIn(channel.epgChannelId ?? '', nameWords), peopleAbroad, home];
}

/** Where its group hints that it's from: the words may mean something else. */
export function likelyHomeOf(channel: EpgChannelRef, nameWords: readonly string[]): ChannelHome {
  return homeIn(groupOf(channel).words, nameWords);
}

function homeOf(channel: EpgChannelRef, nameWords: readonly string[]): ChannelHome | undefined {
  for (const text of textsOfHome(channel)) {
    const home = homeIn(text, nameWords);
    if (home.countries.length > 0) return home;
  }
  return undefined;
}

/** The texts that tell for certain where a live channel is from, if they have any country, the surest first. */
function* textsOfHome(channel: EpgChannelRef): Generator<string, void> {
  const { name, epgChannelName = '', epgChannelId = '' } = channel;
  yield countryWordsIn(name);
  yield countryWordsIn(epgChannelName);
  yield epgChannelId;
  yield groupOf(channel).tags;
}

function shareLanguage(one: ChannelHome, other: ChannelHome): boolean {
  return one.languages.some((language) => other.languages.includes(language));
}

function languagesNamedIn(groupName: string): readonly string[] {
  const name = normalizeGuideName(groupName).replace('ex yu', 'exyu');
  if (COMPETITION.test(name)) return [];
  const languages = name.split(' ').filter(isCountryOrLanguage).flatMap(languagesOf);
  // The channels of "IN| ENGLISH" are Indian.
  return languages.filter((language) => language !== 'en');
}

/**
 * The words that may name a country, among others: those of "UK GENERAL", "SPORT UK HD" and "CHAINES FRANCE HD", but not
 * the small ones of "Films en Series" and "CHAINES DE LA TNT".
 */
function countryWordsIn(text: string): string {
  return piecesOf(textOfHome(text))
    .map((words) =>
      words.filter((word) => !NUMBER.test(word) && !isVersionWord(word.toLowerCase())),
    )
    .flatMap((words) =>
      words.filter(
        ({ length }, place) => length > MAX_TAG_LENGTH || place === 0 || place === words.length - 1,
      ),
    )
    .join(' ');
}

/** "BE" and "fr" of "BE| SPORT FR", "france" of "FRANCE SPORT"; none where no country or language comes first. */
function tagsOf(text: string): string {
  const name = normalizeGuideName(text);
  const [first = ''] = name.split(' ');
  // The "ITALIAN SERIE A" is shown abroad, too, but "GERMANY BUNDESLIGA" is a country's.
  const isCompetition = COMPETITION.test(name) && languagesOfName(first).size > 0;
  // The name may be a tag and nothing else.
  const leading =
    isCountryOrLanguage(first) && !isCompetition
      ? first
      : (leadingTitleTag(`${text} |`)?.toLowerCase() ?? '');
  return tellsHome(leading) ? [leading, ...tagsInGroup(text).map(({ tag }) => tag)].join(' ') : '';
}

/** A name in plain letters, without what only seems to tell a language. */
function textOfHome(name: string): string {
  return foldStyledLetters(name).replace(BEFORE_LIVE, '');
}

function tellsHome(word: string): boolean {
  return languagesOf(word).length > 0;
}

function countriesOf(word: string): readonly string[] {
  return [...(COUNTRIES.get(word) ?? [word])];
}

/** "Belgique" has those of "be". */
function languagesOf(word: string): readonly string[] {
  const [country = ''] = COUNTRIES.get(word) ?? [];
  const ofWord = REGIONS.get(word) ?? languagesInGroup(word, '') ?? GROUP_WORDS.get(word);
  return [...(ofWord ?? languagesInGroup(country, '') ?? languagesOfName(word))];
}
