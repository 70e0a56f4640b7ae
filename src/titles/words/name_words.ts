import { foldedWords, wordSet } from './word_tables.ts';

/** Articles that lists put behind a name ("Godfather, The"), and sources leave out before one. */
export const ARTICLES = foldedWords(`
  the a an le la les l un une des el los las il lo gli i uno una o os as um uma
  der die das ein eine de het een den det en et ett az ha al
`);

/** What some write for "&". */
export const JOINING_WORDS = foldedWords('and et y e und en och og ja ve i si și a și και и і та');

/** What numbers the parts of a film: beside it "one" and "first" are numbers. */
export const PARTS = foldedWords(`
  part volume volumen chapter partie parte teil deel część část časť capítulo capitolo chapitre kapitel часть глава
`);

/** What is written for some of them. */
export const SHORT_PARTS = new Map([
  ['vol', 'volume'],
  ['pt', 'part'],
  ['ch', 'chapter'],
  ['chap', 'chapter'],
]);

/** What long films come on: "CD2" is the second half of one. */
export const DISCS = wordSet('cd dvd disc disk disque disco dysk');

/** Numbers of sequels as words and in Roman digits, from two on. */
export const SEQUEL_NUMBERS: readonly ReadonlySet<string>[] = [
  'ii two deux dos due zwei dois twee',
  'iii three trois tres tre drei drie',
  'iv four quatre cuatro quattro vier quatro',
  'v five cinq cinco cinque funf vijf',
  'vi six seis sei sechs zes',
  'vii seven sept siete sette sieben sete zeven',
  'viii eight huit ocho otto acht oito',
  'ix nine neuf nueve nove neun negen',
  'x ten dix diez dieci zehn dez tien',
  'xi eleven onze once undici elf',
  'xii twelve douze doce dodici zwolf doze twaalf',
  'xiii thirteen treize trece tredici dreizehn treze dertien',
].map(wordSet);

/** The first of several. */
export const FIRST_NUMBERS = wordSet('i one un uno eins um');

/** The same from the first on as sources write them beside a part, and others in digits: "2nd", "5ème". */
export const ORDINALS: readonly ReadonlySet<string>[] = [
  'first premier première primera primer prima primeira primeiro erster erste eerste первая',
  'second seconde deuxième segunda segundo seconda zweiter zweite tweede вторая',
  'third troisième tercera tercer terza terceira dritter dritte derde третья',
  'fourth quatrième cuarta cuarto quarta quarto vierter vierte vierde',
  'fifth cinquième quinta quinto fünfter fünfte vijfde',
  'sixth sixième sexta sexto sesto sechste zesde',
  'seventh septième séptima séptimo settimo siebte siebente zevende',
  'eighth huitième octava octavo ottavo achte achtste',
  'ninth neuvième novena noveno nono neunte negende',
  'tenth dixième décima décimo decimo zehnte tiende',
].map(foldedWords);
export const ORDINAL_ENDINGS = wordSet('st nd rd th re er ere e eme nde de a o');

/** Words that tell of a version of a film, not which film it is. */
export const VERSION_WORDS = foldedWords(`
  directors director cut final edition theatrical version uncensored special colorized 3d ultimate longue
  open matte nuevo novo neu nouveau fassung versione versao wersja
`);

/** What tells the language of a film, and no name ends with. */
export const LANGUAGE_ENDINGS = foldedWords(`
  latino castellano doblado subtitulado subtitulada dublado dublada legendado legendada altyazılı altyazı dublaj
  dubbed subbed vostfr vose مترجم مدبلج
`);

/** The same of what may end a name. */
export const LANGUAGE_WORDS = foldedWords(`
  latina lat esp nacional doblada dub sub subs subtitles türkçe multiaudio multisubs audio ita eng ger fre spa titulky
  dabing leg française gesproken ondertiteld vlaams subita titlovano titlovi sinhronizirano dublat subtitrat
  дубляж μεταγλωττισμένο dob subt omu exyu farsi filipino tagalog
`);

/** What stands before a language: "en français", "Version française". */
export const BEFORE_LANGUAGES = wordSet('in en em auf po på version Version');

/** Known tags that names begin with, too: "Max: …", "Sky - …". */
export const TAGS_LIKE_NAMES = wordSet(`
  max sky now new top best oscar kids raw western adult stan prime apple x cam crave doc dual audio
  thriller romance fantasy animation documentary concert classics premium premiere universal discovery lifetime
`);
