import { foldTitle } from '../../../core/letters/title_accents.ts';
import { isVersionWord } from '../../catalog/plain_channel_name.ts';
import { foldStyledLetters } from '../../catalog/styled_letters.ts';

const BETWEEN_WORDS = /[^\p{L}\p{M}\p{N}]+/gu;
/** What playlists and guides add to a channel's name, each in its own way. */
const DROPPED_TOKEN = /^(?:8k|hq|hdr|low|eu|vfr?|multi|\d+(?:[ip]|fps))$/;
const NUMBER = /^\p{N}+$/u;
/** "HD 50" tells of the picture, "HD 2" which channel it is. */
const LOWEST_PICTURE_NUMBER = 25;

/** The words of a channel's name in small letters without accents; empty when it has none. */
export function normalizeGuideName(name: string): string {
  return foldTitle(foldStyledLetters(name)).replace(BETWEEN_WORDS, ' ').trim();
}

/** What is left of the words of a normalised name when only the channel itself counts. */
export function stripGuideNameTokens(tokens: readonly string[]): string[] {
  let hasNumber = false;
  return tokens.filter((token, place) => {
    if (isDropped(token)) return false;
    if (!NUMBER.test(token)) return true;
    const isOfPicture =
      (hasNumber || Number(token) >= LOWEST_PICTURE_NUMBER) && isDropped(tokens[place - 1] ?? '');
    hasNumber = true;
    return !isOfPicture;
  });
}

function isDropped(token: string): boolean {
  return isVersionWord(token) || DROPPED_TOKEN.test(token);
}
