import { languageWords, wordSet } from './word_tables.ts';

/** Tags that name one language at the start of a title or group. */
export const LANGUAGE_TAGS = languageWords({
  fr: 'fr fra fre qfr qc vf vff vfq vfi vf2 vostfr truefrench french',
  en: 'en eng vo vost vosten vosta us uk gb gbr au aus ie nz english ng gh',
  es: 'es esp spa lat latino mx ar_es cl co pe castellano',
  de: 'de ger deu at',
  it: 'it ita',
  pt: 'pt por br bra',
  nl: 'nl nld dut hol vl flemish',
  pl: 'pl pol lektor napisy',
  el: 'gr el gre ell',
  ar: 'ar ara eg ma dz tn sa ae lb sy iq jo kw qa ly sd ye om bh',
  sq: 'al sq alb xk',
  sr: 'rs sr srb srp me',
  hr: 'hr hrv cro',
  bs: 'ba bs bos',
  sl: 'si sl slv',
  mk: 'mk mkd',
  bg: 'bg bul',
  tr: 'tr tur turk',
  ru: 'ru rus',
  uk: 'ua ukr',
  be_by: 'by',
  kk: 'kz kk',
  da: 'dk da dan',
  sv: 'se sv swe',
  no: 'no nor nb',
  fi: 'fi fin',
  is: 'is ice isl',
  hu: 'hu hun',
  cs: 'cz cs cze',
  sk: 'sk svk',
  ro: 'ro rou rum md',
  lt: 'lt lit',
  lv: 'lv lav',
  et: 'ee et est',
  mt: 'mt mlt',
  ka: 'ge ka',
  hy: 'hy',
  az: 'az',
  fa: 'ir fa per fas persian farsi',
  ps: 'af_ps ps pus',
  ku: 'ku kur',
  he: 'il he heb isr',
  hi: 'hi hin sth',
  ur: 'pk ur urd',
  bn: 'bd bn ben bangla',
  ta: 'ta tam tm',
  te: 'te tel tg',
  ml: 'ml mal',
  kn: 'kn kan kd',
  pa: 'pa pan pb punjabi',
  mr: 'mr mar',
  gu: 'gu guj',
  or: 'or ori',
  ne: 'ne nep',
  si: 'si_lk lk',
  ja: 'jp jpn ja',
  ko: 'kr kor ko',
  zh: 'cn zh chi zho tw hk',
  vi: 'vn vi vie',
  th: 'th tha',
  tl: 'ph tl fil tgl',
  id: 'id ind_id',
  ms: 'my ms',
  km: 'kh km',
  lo: 'lo',
  my_mm: 'mm',
  so: 'so som',
  sw: 'sw swa ke tz',
  am: 'am amh et_am',
  af: 'af afr',
  yo: 'yo',
  ha: 'ha',
  ig: 'ig',
});

/** Tags that name a region or a country with several languages. */
export const REGION_TAGS = languageWords({
  hi: 'in ind',
  'sr hr bs': 'ex exyu yu',
  'sv da no': 'sc sca nordic scandinavian',
  'en af': 'af za',
  es: 'la',
  'de fr it': 'ch',
  'nl fr': 'be',
  'en fr': 'ca',
});

/** What a tag means in groups that start with a bracketed region, such as "[IN] Movies". */
export const TAGS_BY_GROUP_PREFIX = new Map([
  [
    'in',
    languageWords({
      te: 'tl tg',
      ta: 'tm',
      bn: 'bg bn',
      ml: 'ml ma',
      kn: 'kn kd',
      pa: 'pb',
      mr: 'mr',
      gu: 'gu gr',
      ur: 'ur',
      hi: 'sth',
    }),
  ],
  ['pk', languageWords({ ur: 'ur', pa: 'pb' })],
  ['exyu', languageWords({ 'sr hr bs': 'ex', sr: 'sr', hr: 'hr', bs: 'bs' })],
  ['sca', languageWords({ 'sv da no': 'sc', sv: 'se', da: 'dk', no: 'no', fi: 'fi', is: 'is' })],
  ['ir', languageWords({ fa: 'ir fa' })],
  ['isr', languageWords({ he: 'isr il' })],
]);

/** Tags that are ordinary English words too. */
export const AMBIGUOUS_TAGS = wordSet(`
  it he no us so is am as at be by do in me my on or to id la ma al an
`);

/** Platforms, categories and qualities: tags that never name a language. */
export const IGNORED_TAGS = wordSet(`
  nf netflix d+ dsnp disney aplus a+ amzn prime amazon hbo max apple atvp appletv pcok peacock
  paramount pmtp hulu viaplay ocs canal+ crave stan sky now starz stz showtime shahid osn joyn
  rakuten videoland npo vtmgo streamz zee hotstar sonyliv jio iqiyi viki crunchyroll top vip
  new best imdb oscar exclu exclusive spt sport sports mv wc ppv ufc wwe x xxx adult kids
  anime doc docu bluray western hd fhd uhd sd hq lq raw hevc x264 x265 av1 cam ts tc 3d vr
`);

/** Tags that earlier versions didn't know: kinds of files and films, studios and more platforms. */
export const LATER_TAGS = wordSet(`
  vod 4k 8k 720p 1080p 2160p tv video plus sci thriller romance fantasy animation documentary concert bollywood
  classics premium premiere hallmark lifetime lionsgate dreamworks universal discovery britbox globoplay movistar
  starzplay skyshowtime showmax cinemax
`);

/** Tags that may be cut from the start of a title. */
export const SHORT_PREFIX_TAGS = wordSet(`
  en eng fr qfr vf es esp lat de ger it pt por br nl pl gr el ar tr ru bg dk se no fi hu cz sk
  ro al sq ir in pk ur ph tl jp kr cn us uk gb som a aplus nf ex sc tm tg
`);

/** Tags of languages that are no word of any other, so that they tell one wherever they stand in a group's name. */
export const CLEAR_TAGS = wordSet(`
  fr qfr vf vff vfq vfi vf2 truefrench eng gbr esp ger deu ita pt br bra nl nld pl gr ar tr tur turk ru rus dk swe hu hun
  cz cze sk svk ro rou bg bul hrv srb srp alb mkd ua ukr kz lt lv jp jpn kor vn pk exyu
`);

/** Small words of other languages, which end no name: "CINE DE ORO", but "CINE DE". */
export const SMALL_WORD_TAGS = wordSet('en de es el da se fi');

/** Of the ambiguous ones those that are tags behind "FILM" and "NETFLIX". */
export const TAGS_BEHIND_KINDS = wordSet('it no al be is he id');

/** Countries that tell a series from its namesakes, too: "The Office (US)". */
export const NAMESAKE_TAGS = wordSet('us uk gb au aus nz ie ca');
