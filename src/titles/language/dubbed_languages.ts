/** Elsewhere people read subtitles, whatever they watch. */
const DUBBED = new Set(['cs', 'de', 'es', 'fr', 'hu', 'it', 'pl', 'ru', 'sk', 'tr', 'uk']);

/** Whether nearly all foreign films are dubbed into a language. */
export function isDubbedInto(language: string): boolean {
  return DUBBED.has(language);
}

/** Whether people hear their language in nearly all films. */
export function isMostlyHeard(language: string): boolean {
  return language === 'en' || isDubbedInto(language);
}
