const MARK_THAT_SPLITS_WORDS = /[\u0300-\u036f\u0130]/;

/** Lower-cases text that will be cut into words. */
export function lowerCase(text: string): string {
  return composeLetters(text).toLowerCase();
}

/**
 * Joins letters with the marks that would cut a word in two: that of a decomposed "é", or the dot
 * that "İ" leaves when it becomes small.
 */
export function composeLetters(text: string): string {
  return MARK_THAT_SPLITS_WORDS.test(text) ? text.normalize('NFC').replaceAll('İ', 'i') : text;
}
