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
/** "⚠️ Wartung", "Searching…", "Downloading… 12.5 %" */
const SIGNS_OF_NOTICES = /[⚠❌🚫⛔🛑]|(?:…|\.{3})\s*(?:\(?\d+(?:[.,]\d+)?\s*%\)?\s*)?$/mu;

/**
 * What an addon seems to offer in place of a film: its trailer, or a notice such as "Your subscription has expired". The
 * names of the title and of the addon say nothing of that: "Trailer Park".
 */
export function clipInPlace(about: string, names: string): 'trailer' | 'notice' | undefined {
  if (EPISODE.test(about)) return undefined;
  const known = new Set(partsOf(names));
  const tellsMore = (word: string): boolean => partsOf(word).some((part) => !known.has(part));
  if (partsOf(withoutName(about)).some((word) => TRAILERS.has(word) && tellsMore(word))) {
    return 'trailer';
  }
  const words = new Set(about.replace(TAGS, ' ').match(WORDS));
  const said = [...words].filter((word) => tellsMore(word) && !isFileMark(word));
  // Others tell but their host, or the title in another language and the picture, or "English Sub".
  const isSentence = said.length > 1 && !pictureOf(about) && !tellsVersion(about);
  const isNotice = isSentence || SIGNS_OF_NOTICES.test(about);
  // A film may be called "1917".
  const isDated = about.match(YEAR)?.some((year) => !known.has(year));
  return isNotice && !isDated ? 'notice' : undefined;
}
