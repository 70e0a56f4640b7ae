import { foldedWords, wordSet } from './word_tables.ts';

/** Articles that lists put behind a name ("Godfather, The"), and sources leave out before one. */
export const ARTICLES = foldedWords(`
  the a an le la les l un une des el los las il lo gli i uno una o os as um uma
  der die das ein eine de het een den det en et ett az ha al
`);

/** What some write for "&". */
export const JOINING_WORDS = foldedWords('and et y e und en och og ja ve i si și a și και и і та');

/** What numbers the parts of a film: behind it "one" is a number. */
export const PARTS = wordSet('part volume chapter partie parte teil capitulo');

/** What is written for some of them. */
export const SHORT_PARTS = new Map([
  ['vol', 'volume'],
  ['pt', 'part'],
  ['ch', 'chapter'],
  ['chap', 'chapter'],
]);

/** Numbers of sequels as words and in Roman digits, from two on. */
export const SEQUEL_NUMBERS: readonly ReadonlySet<string>[] = [
  'ii two deux dos due zwei dois',
  'iii three trois tres tre drei',
  'iv four quatre cuatro quattro vier quatro',
  'v five cinq cinco cinque funf',
  'vi six seis sei sechs',
  'vii seven sept siete sette sieben sete',
  'viii eight huit ocho otto acht oito',
  'ix nine neuf nueve nove neun',
  'x ten dix diez dieci zehn dez',
  'xi eleven',
  'xii twelve',
  'xiii thirteen',
].map(wordSet);

/** The first of several. */
export const FIRST_NUMBERS = wordSet('i one un uno eins um');

/** Words that tell of a version of a film, not which film it is. */
export const VERSION_WORDS = foldedWords(`
  directors director cut final edition theatrical version uncensored special 3d
`);

/** What tells the language of a film, and no name ends with. */
export const LANGUAGE_ENDINGS = foldedWords(`
  latino castellano doblado subtitulado subtitulada dublado dublada legendado legendada altyazılı dublaj
  dubbed subbed vostfr vose
`);

/** The same of what may end a name. */
export const LANGUAGE_WORDS = foldedWords(`
  latina lat nacional doblada dub sub subs türkçe multiaudio multisubs esub esubs audio ita eng titulky
  dabing
`);

/** Known tags that names begin with, too: "MAX: …", "SKY - …". */
export const TAGS_LIKE_NAMES = wordSet(`
  max sky now new top best oscar kids raw western adult stan prime apple x cam crave doc dual audio
`);
