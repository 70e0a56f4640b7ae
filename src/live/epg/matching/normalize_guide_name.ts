import { foldTitle } from '../../../core/letters/title_accents.ts';
import { foldStyledLetters } from '../../catalog/styled_letters.ts';

const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/gu;
/** "Sky Arts +1" shows what "Sky Arts" showed an hour before. */
const LATER = /(?:\+|\bplus) ?(\d+)h?\b/g;

/** What playlists and guides add to a channel's name, each in its own way. */
const DROPPED_TOKENS = new Set(
  'sd hd fhd uhd 4k lq hq fr tv plus vf vfr multi backup vip raw hevc h265 h264'.split(' '),
);
const PICTURE_NUMBER = /^\d+(?:[ip]|fps)$/;

/** The words of a channel's name in small letters without accents; empty when it has none. */
export function normalizeGuideName(name: string): string {
  return wordsIn(foldTitle(foldStyledLetters(name)));
}

/** The same with "later1" for "+1", since "ITV +1" isn't "ITV 1". */
export function normalizeStationName(name: string): string {
  return wordsIn(foldTitle(foldStyledLetters(name)).replace(LATER, ' later$1 '));
}

/** What is left of a normalised name when only the channel itself counts. */
export function stripGuideNameTokens(normalized: string): string {
  return normalized
    .split(' ')
    .filter((token) => !DROPPED_TOKENS.has(token) && !PICTURE_NUMBER.test(token))
    .join(' ');
}

function wordsIn(text: string): string {
  return text.replace(BETWEEN_WORDS, ' ').trim();
}
