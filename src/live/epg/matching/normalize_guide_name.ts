import { foldStyledLetters } from '../../../core/letters/styled_letters.ts';
import { foldTitle } from '../../../core/letters/title_accents.ts';

/** "⭐️" ends in an invisible mark that counts as one of a letter. */
const BETWEEN_WORDS = /(?:[^\p{L}\p{M}\p{N}]|[\ufe0e\ufe0f\u20e3])+/gu;

/** The words of a channel's name in small letters without accents; empty when it has none. */
export function normalizeGuideName(name: string): string {
  return foldTitle(foldStyledLetters(name)).replace(BETWEEN_WORDS, ' ').trim();
}
