const MOJIBAKE_MARKS = /[ÃÂâ€™œ]/;
const BEYOND_LATIN_1 = /[^\0-\xff]/;
const UTF_8 = new TextDecoder('utf-8', { fatal: true });

/** Mends text whose UTF-8 bytes somebody read as Latin-1: "CafÃ©" becomes "Café". */
export function repairMojibake(text: string): string {
  const trimmed = text.trim();
  if (!MOJIBAKE_MARKS.test(trimmed) || BEYOND_LATIN_1.test(trimmed)) return trimmed;
  try {
    return UTF_8.decode(Uint8Array.from(trimmed, (character) => character.charCodeAt(0)));
  } catch {
    // The marks were real letters, as in "Château".
    return trimmed;
  }
}
