import {
  languageAliasMap,
  languageNameToCode,
  normalizeLanguageCode,
} from '../../core/languages/language_names.ts';
import { foldAccents } from '../../core/letters/fold_accents.ts';
import { wordSet } from '../words/word_tables.ts';
import { languagesNamed } from './language_names.ts';

/** Shorter names ("Ewe", "Ido") occur inside other words. */
const MIN_NAME_PART_LENGTH = 5;
const MIN_FILE_NAME_PARTS = 4;

const FORCED_WORDS = wordSet(`
  forced force forces forcee forcees forzado forzados forzati forcados erzwungen
`);
const FILLER_WORDS = wordSet(`
  track piste audio sub subs subtitle subtitles sous titres st srt default
`);
const SIGNS_WORDS = wordSet('signs songs panneaux chansons schilder');
const WHOLE_WORDS = wordSet('dialogue dialogues dialog full complete complet complets');
const FRENCH_VERSIONS = wordSet('vf vff vfq vfi');
/** The original version; in the table it's Volapük. */
const ORIGINAL_VERSION = 'vo';
/** In most languages of Europe. */
const DESCRIPTION = /des[ck]r[iy]|beschreib|visual|malvoyant|horfilm|syns?tolk/;
/** "Français AD", but not "ad alta voce". */
const SHORT_DESCRIPTION = /\bAD\b/;
/** For who doesn't hear well: "English (HI)". But "hi" and "HI 5.1" are Hindi, and so is a sound that is only "HI". */
const HEARING_IMPAIRED = /\bHI\)?$/;
/** Sport has the sound of its stadium alone, and some films their music. */
const OTHER_SOUND = /[ck]om+ent|комментар|isolated|natural sound|stadi(?:um|on)/;

const BETWEEN_WORDS = /[^a-z0-9]+/;
/** The names and codes in Latin letters. "Latin American Spanish" is no Latin. */
const LANGUAGE_WORDS = [...languageNameToCode.keys(), ...languageAliasMap.keys()]
  .filter(
    (word) =>
      /^[a-z]/.test(word) &&
      !FILLER_WORDS.has(word) &&
      word !== 'latin' &&
      word !== ORIGINAL_VERSION,
  )
  // "Norwegian Bokmål" comes before "Norwegian".
  .toSorted((a, b) => b.length - a.length);
/** "6 ch" counts channels. */
const LANGUAGE_WORD = new RegExp(
  String.raw`(?<![a-z\d])(?<!\d\s*(?=ch\b))(?:${LANGUAGE_WORDS.join('|')})(?![a-z\d])`,
);
const NUMBER = /^\d+$/;
const WHITE_SPACE = /\s/;
const DOT_OR_UNDERSCORE = /[._]/;
const RELEASE_TAG =
  /(^|[^a-z0-9])(s\d{1,2}e\d{1,3}|(480|576|720|1080|2160|4320)[pi]|remux|blu-?ray|bdrip|brrip|web-?dl|webrip|hdtv|dvdrip|[xh]\.?26[45]|hevc|hdr10|dts-hd|truehd|atmos)($|[^a-z0-9])/i;

/** The language of an audio or subtitle track, from its tag or else from its label. */
export function languageCodeFor(
  languageTag: string | undefined,
  label: string | undefined,
): string | undefined {
  const tagged = normalizeLanguageCode(languageTag);
  if (tagged !== undefined) return tagged;
  // The name of a release tells nothing about one of its tracks.
  if (hasReleaseTag(label)) return undefined;
  const folded = foldAccents(label?.replace(HEARING_IMPAIRED, '') || label);
  const [word] = LANGUAGE_WORD.exec(folded) ?? [];
  if (word !== undefined) return languageAliasMap.get(word) ?? languageNameToCode.get(word);
  for (const [name, code] of languageNameToCode) {
    if (name.length >= MIN_NAME_PART_LENGTH && folded.includes(name)) return code;
  }
  return isFrenchVersion(folded) ? 'fr' : undefined;
}

/** "VFF 5.1", but not "VO (VF indisponible)" or "Anglais (VF indisponible)". */
function isFrenchVersion(folded: string): boolean {
  const words = folded.split(BETWEEN_WORDS);
  return (
    words.some((word) => FRENCH_VERSIONS.has(word)) &&
    !isOriginalLabel(folded) &&
    !words.some((word) => languagesNamed(word)?.has('fr') === false)
  );
}

/** Whether a title says that its sound is no translation, in whatever language: "VO". */
export function isOriginalLabel(label: string | undefined): boolean {
  return foldAccents(label).split(BETWEEN_WORDS).includes(ORIGINAL_VERSION);
}

/** Whether a track's title says that it only translates what is foreign in the film. */
export function isForcedLabel(label: string | undefined): boolean {
  return foldAccents(label)
    .split(BETWEEN_WORDS)
    .some((word) => FORCED_WORDS.has(word));
}

/** Whether a title says that its subtitles leave out what is spoken: "Signs & Songs", but not "Dialogue & Signs". */
export function isSignsLabel(label: string | undefined): boolean {
  const words = foldAccents(label).split(BETWEEN_WORDS);
  return (
    words.some((word) => SIGNS_WORDS.has(word)) && !words.some((word) => WHOLE_WORDS.has(word))
  );
}

/** Whether a title says that its sound also tells what is seen, for the blind. */
export function isDescriptionLabel(label = ''): boolean {
  return SHORT_DESCRIPTION.test(label) || DESCRIPTION.test(foldAccents(label));
}

/** Whether a title tells of another sound than that of the film: "Commentary by the director". */
export function isCommentaryLabel(label: string | undefined): boolean {
  return OTHER_SOUND.test(foldAccents(label));
}

/** Whether a track's title says more than its language, a number and words like "track". */
export function labelHasUnknownWords(label = ''): boolean {
  if (HEARING_IMPAIRED.test(label)) return true;
  return foldAccents(label)
    .split(BETWEEN_WORDS)
    .some(
      (word) =>
        word !== '' &&
        !NUMBER.test(word) &&
        !FORCED_WORDS.has(word) &&
        !FILLER_WORDS.has(word) &&
        (word === ORIGINAL_VERSION || !languageAliasMap.has(word)) &&
        !languageNameToCode.has(word),
    );
}

/** Whether a track's title is the name of a release or a file. */
export function hasReleaseTag(label: string | undefined): boolean {
  const text = (label ?? '').trim();
  if (RELEASE_TAG.test(text)) return true;
  return !WHITE_SPACE.test(text) && text.split(DOT_OR_UNDERSCORE).length >= MIN_FILE_NAME_PARTS;
}

/** The title that all of several tracks carry, and which therefore tells none of them apart. */
export function sharedLabel(tracks: readonly { readonly title?: string }[]): string | undefined {
  const [first = '', ...others] = tracks.map((track) => (track.title ?? '').trim());
  if (first === '' || others.length === 0) return undefined;
  return others.every((title) => title === first) ? first : undefined;
}

/**
 * Numbers the repeated labels of a list: "English", "English 2". `counts` starts empty and serves
 * the whole list.
 */
export function dedupeTrackLabel<
  Option extends { readonly label: string; readonly detail?: string },
>(option: Option, counts: Map<string, number>): Option {
  const key = `${option.label}\0${option.detail ?? ''}`;
  const count = (counts.get(key) ?? 0) + 1;
  counts.set(key, count);
  return count === 1 ? option : { ...option, label: `${option.label} ${count}` };
}
