const MARK_THAT_SPLITS_WORDS = /[İ\u0300-\u036f]/;

/**
 * Lower-cases text that will be cut into words. A mark of its own would cut one in two: that of a
 * decomposed "é", or the dot that "İ" leaves when it becomes small.
 */
export function lowerCase(text: string): string {
  const composed = MARK_THAT_SPLITS_WORDS.test(text)
    ? text.normalize('NFC').replaceAll('İ', 'i')
    : text;
  return composed.toLowerCase();
}
