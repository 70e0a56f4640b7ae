/**
 * Derives a few capital letters and a colour from a channel's name alone, so that equal names look
 * alike everywhere.
 */
const COLORS = ['#40345f', '#254e5c', '#573248', '#59402f', '#304a45'];
const MAX_LETTERS = 3;

/** "CIN" for "Cinema", "RM" for "Rock Music". */
export function channelInitials(name: string): string {
  // Signs are taken out of the words, and words left empty are dropped: "A & B" becomes two words.
  // Array.from splits by code point, so a letter made of two code units stays whole.
  const words = name
    .split(/\s+/)
    .map((word) => Array.from(word.replaceAll(/[^\p{L}\p{N}]/gu, '')))
    .filter(({ length }) => length > 0);
  // A name without any letter or digit ends up as "TV".
  const [first = ['T', 'V']] = words;
  const letters = words.length > 1 ? words.map(([letter]) => letter) : first;
  return letters.slice(0, MAX_LETTERS).join('').toUpperCase();
}

/** Always the same one for a name. */
export function channelInitialsColor(name: string): string {
  // For "AB" the sum is 65 + 66 = 131, and 131 % 5 = 1 picks the second colour. An empty name sums
  // to 0 and gets the first.
  const sum = Array.from(name).reduce((total, letter) => total + (letter.codePointAt(0) ?? 0), 0);
  return COLORS[sum % COLORS.length] ?? '';
}
