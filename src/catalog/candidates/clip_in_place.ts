import { tellsVersion } from '../../titles/language/subtitles_in.ts';
import { partsOf } from '../../titles/names/file_words.ts';
import { isFileMark } from '../../titles/names/title_words.ts';
import { TRAILERS } from '../../titles/words/release_tokens.ts';
import { pictureOf } from './picture_of.ts';
import { withoutName } from './without_name.ts';

/** Behind it stands the name of an episode: "The Trailer". */
const EPISODE = /\bS\d+ ?E\d+|\b\d+x\d\d\b/i;
/** But "31.12.2026" is when something ends. */
const YEAR = /\b(?<!\d[./-])(?:19|20)\d\d\b(?!-\d)/g;
/** "[DB+]" */
const TAGS = /\[[^\]]*\]/g;
/** "Streamhut" and "Voe.sx", but neither "Server 2" nor "Host: …". */
const WORDS =
  /(?<![\p{L}\p{N}])\p{L}[\p{L}\p{M}\p{N}.'’-]*(?![\p{L}\p{M}\p{N}.'’-]|\s*(?:#?\d|:))/gu;
const SMALL_FIRST = /^\p{Ll}/u;
/** "⚠️ Wartung", "Searching…", "Downloading… 12.5 %" */
const SIGNS_OF_NOTICES = /[⚠❌🚫⛔🛑]|(?:…|\.{3})\s*(?:\(?\d+(?:[.,]\d+)?\s*%\)?\s*)?$/mu;

/** The highest rank of a notice. */
export const SURE_NOTICE = 3;

/** Whether a word says more than these names, which tell nothing of what is offered: "Trailer Park". */
export type TellsMore = (word: string) => boolean;

export function tellsMoreThan(names: string): TellsMore {
  const known = new Set(partsOf(names));
  return (word) => partsOf(word).some((part) => !known.has(part));
}

/** Whether an addon offers a trailer in place of the film. */
export function isTrailer(about: string, tellsMore: TellsMore): boolean {
  const words = EPISODE.test(about) ? [] : partsOf(withoutName(about));
  return words.some((word) => TRAILERS.has(word) && tellsMore(word));
}

/**
 * How much an addon seems to say something in place of the film: not at all, by a few words such as "VidHost / Auto", by
 * several in a row such as "Login Required", or surely.
 */
export function noticeRank(about: string, tellsMore: TellsMore): number {
  // A film may be called "1917".
  if (EPISODE.test(about) || about.match(YEAR)?.some(tellsMore)) return 0;
  if (SIGNS_OF_NOTICES.test(about)) return SURE_NOTICE;
  // Others tell but their host, or the title in another language and the picture, or "English Sub".
  if (pictureOf(about) || tellsVersion(about)) return 0;
  const lines = about.replace(TAGS, ' ').split('\n');
  const said = lines.map((line) =>
    (line.match(WORDS) ?? []).filter((word) => tellsMore(word) && !isFileMark(word)),
  );
  if (said.some(isSentence)) return SURE_NOTICE;
  if (said.some(({ length }) => length > 1)) return 2;
  return new Set(said.flat()).size > 1 ? 1 : 0;
}

/** "Your subscription has expired", but not "The Lord of the Rings". */
const isSentence = (words: readonly string[]): boolean =>
  words.length > 3 && words.filter((word) => SMALL_FIRST.test(word)).length > words.length / 2;
