import { wordSet } from '../../../titles/words/word_tables.ts';
import { isVersionWord } from '../../catalog/plain_channel_name.ts';

/** What playlists and guides add to a channel's name, each in its own way. */
const PICTURE_WORDS = wordSet('8k hq hdr low eu vf vfr multi audio');
const NUMBER = /^\p{N}+$/u;
/** "HD 50" tells of the picture, "HD 2" which channel it is. */
const LOWEST_PICTURE_NUMBER = 25;

/** What is left of the words of a name when only the channel itself counts. */
export function stripGuideNameTokens(words: readonly string[]): readonly string[] {
  let hasNumber = false;
  return words.filter((word, place) => {
    if (isOfPicture(word)) return false;
    if (!NUMBER.test(word)) return true;
    // "RMC Sport 2 HD 2" is no "RMC Sport 22".
    const isSpare = hasNumber || Number(word) >= LOWEST_PICTURE_NUMBER;
    hasNumber = true;
    return !isSpare || !isOfPicture(words[place - 1] ?? '');
  });
}

function isOfPicture(word: string): boolean {
  return isVersionWord(word) || PICTURE_WORDS.has(word);
}
