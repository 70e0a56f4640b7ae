import type { Home } from './ask_home.ts';
import { homeOf, type LanguageHome, type Shelf, versionOf } from './language_shelves.ts';
import { type Language, Languages } from './languages.ts';
import { readLists } from './read_lists.ts';
import { TitleList, type TranslatedTitle } from './title_list.ts';

const DATED = '{L} - {t} ({y})';
const SUBTITLED: Readonly<Record<string, string>> = {
  en: 'SUBBED',
  fr: 'VOSTFR',
  de: 'OmU',
  es: 'VOSE',
};
/** Of some series it isn't there in the viewer's language. */
export const MISSING_EPISODE = 2;
const LANGUAGES_OF_A_TITLE = 4;
const TITLES_OF_A_KIND = 10;

/** A title that is watched, and another one that is called so. */
export interface EveningTitle {
  readonly title: TranslatedTitle;
  readonly namesake?: TranslatedTitle;
}

/** What one viewer has, and watches. */
export interface EveningHome extends LanguageHome {
  readonly viewer: Language;
  readonly evening: readonly EveningTitle[];
  /** Series of which an episode isn't there in the viewer's language. */
  readonly incomplete: readonly TranslatedTitle[];
  /** Films that are there twice in the viewer's language. */
  readonly spare: readonly TranslatedTitle[];
}

/** One for the viewers of each language, with a panel or a playlist. */
export function readEveningHomes(file: string) {
  const listOf = readLists(file);
  const viewers = listOf('languages').map((line): Language => {
    const [code = '', L = ''] = line.split(' | ');
    return { code, words: { L } };
  });
  const codes = viewers.map(({ code }) => code);
  const list = new TitleList();
  const read = (kind: TranslatedTitle['kind'], name: string): EveningTitle[] =>
    listOf(name).map((line) => ({ title: list.addTranslated(line, codes, kind) }));
  const readTwice = (kind: TranslatedTitle['kind'], name: string): EveningTitle[] =>
    listOf(name).map((line, place) => {
      const [title, ...years] = line.split(' | ');
      const both = years.map((year) => list.addTranslated(`${title} | ${year}`, codes, kind));
      const [first, second] = place % 2 ? both : both.toReversed();
      return { title: first!, namesake: second };
    });
  const films = alternately(readTwice('film', 'films made twice'), read('film', 'films'));
  const series = alternately(readTwice('series', 'series made twice'), read('series', 'series'));
  const languages = new Languages(viewers, []);
  const types: readonly Home['type'][] = ['xtream', 'm3u'];
  const homes = types.flatMap((type, turn) =>
    viewers.map((viewer, place): EveningHome => {
      const all = [films, series].flatMap((titles) => titles.slice(0, 2 * TITLES_OF_A_KIND));
      const evening = all.filter((_, number) => Math.floor(number / 2) % 2 === (place + turn) % 2);
      const others = all
        .filter((one) => !evening.includes(one) && !one.namesake)
        .map(({ title }) => title);
      const incomplete = others.filter(({ kind }) => kind === 'series');
      const spare = others.filter(({ kind }) => kind === 'film');
      const shelves = all
        .flatMap(({ title, namesake }) => (namesake ? [title, namesake] : [title]))
        .map((title, number) => {
          const lacks = incomplete.includes(title) ? MISSING_EPISODE : undefined;
          const isTwice = spare.includes(title);
          return shelfOf(type, title, viewer, languages, { turn: number, lacks, isTwice });
        });
      return { ...homeOf('', type, shelves), viewer, evening, incomplete, spare };
    }),
  );
  return { titles: list.titles, homes };
}

/** A panel has the numbers of two of three versions. */
function shelfOf(
  type: Home['type'],
  title: TranslatedTitle,
  viewer: Language,
  languages: Languages,
  { turn, lacks, isTwice }: { turn: number; lacks?: number; isTwice: boolean },
): Shelf {
  const dubbed = languages.among(viewer, LANGUAGES_OF_A_TITLE, turn).map((language) => ({
    language,
    form: DATED,
  }));
  const subtitled = {
    language: { code: `${viewer.code} subtitled`, words: viewer.words },
    form: `${DATED} ${SUBTITLED[viewer.code]}`,
  };
  const second = { language: viewer, form: `${DATED} FHD` };
  const all = [...(turn % 2 ? [subtitled, ...dubbed] : dubbed), ...(isTwice ? [second] : [])];
  const versions = all.map(({ language, form }, place) => {
    const hasNumber = type === 'xtream' && (turn + place) % 3 > 0;
    const numberedAs = hasNumber ? title.for(viewer.code) : undefined;
    // Only a panel's numbers tell that a film of another name is the same.
    return versionOf(type, title, language, form, {
      isOwnName: type === 'xtream',
      numberedAs,
      lacks: language.code === viewer.code ? lacks : undefined,
    });
  });
  return { title, versions, viewers: [], form: DATED };
}

function alternately<Item>(first: readonly Item[], second: readonly Item[]): Item[] {
  return first.flatMap((item, place) => [item, ...second.slice(place, place + 1)]);
}
