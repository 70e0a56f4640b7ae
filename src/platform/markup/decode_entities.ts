/**
 * Replaces character references in a text, named ones by a map that the caller picks and numeric
 * ones by their code point. `decodeEntities` walks from one ampersand to the next and asks
 * `characterOf` about each; whatever yields no character is copied unchanged.
 */
const NUMBER = /^#(?:(\d+)|[xX]([\da-fA-F]+))$/;
const MAX_CODE_POINT = 0x10ffff;
const FIRST_LATIN_1 = 0xa0;

/** The names that XML knows by itself. */
export const XML_ENTITIES: ReadonlyMap<string, string> = new Map([
  ['amp', '&'],
  ['apos', "'"],
  ['gt', '>'],
  ['lt', '<'],
  ['quot', '"'],
]);

/**
 * The order is the data: each name stands for the code point after that of the name before it, so
 * none may be left out or moved.
 */
const LATIN_1 =
  'nbsp iexcl cent pound curren yen brvbar sect uml copy ordf laquo not shy reg macr ' +
  'deg plusmn sup2 sup3 acute micro para middot cedil sup1 ordm raquo frac14 frac12 frac34 iquest ' +
  'Agrave Aacute Acirc Atilde Auml Aring AElig Ccedil Egrave Eacute Ecirc Euml Igrave Iacute Icirc Iuml ' +
  'ETH Ntilde Ograve Oacute Ocirc Otilde Ouml times Oslash Ugrave Uacute Ucirc Uuml Yacute THORN szlig ' +
  'agrave aacute acirc atilde auml aring aelig ccedil egrave eacute ecirc euml igrave iacute icirc iuml ' +
  'eth ntilde ograve oacute ocirc otilde ouml divide oslash ugrave uacute ucirc uuml yacute thorn yuml';

/** Those of web pages too, as far as programmes use them. */
export const HTML_ENTITIES: ReadonlyMap<string, string> = new Map([
  ...XML_ENTITIES,
  ...LATIN_1.split(' ').map((name, index) => {
    // For example `copy`, at index 9, becomes 0xa9, the sign ©.
    return [name, String.fromCodePoint(FIRST_LATIN_1 + index)] as const;
  }),
  ['OElig', 'Œ'],
  ['oelig', 'œ'],
  ['ndash', '–'],
  ['mdash', '—'],
  ['lsquo', '‘'],
  ['rsquo', '’'],
  ['ldquo', '“'],
  ['rdquo', '”'],
  ['bull', '•'],
  ['hellip', '…'],
  ['euro', '€'],
]);

/** Names that aren't known stay as written. */
export function decodeEntities(text: string, names: ReadonlyMap<string, string>): string {
  let start = text.indexOf('&');
  if (start < 0) return text;
  let decoded = text.slice(0, start);
  while (start >= 0) {
    const end = text.indexOf(';', start);
    const character = end < 0 ? undefined : characterOf(text.slice(start + 1, end), names);
    // Searched in the source text, so output is never decoded again: `&amp;lt;` gives `&lt;`. In
    // `a & b &amp; c` the first ampersand finds the far semicolon, matches no name and stays, and
    // the second is still decoded.
    const next = text.indexOf('&', start + 1);
    const rest = character === undefined ? start : end + 1;
    decoded += (character ?? '') + text.slice(rest, next < 0 ? undefined : next);
    start = next;
  }
  return decoded;
}

function characterOf(reference: string, names: ReadonlyMap<string, string>): string | undefined {
  if (!reference.startsWith('#')) return names.get(reference);
  // Without a match both groups are missing, and parsing the empty text gives NaN.
  const [, decimal, hexadecimal = ''] = NUMBER.exec(reference) ?? [];
  const code = decimal === undefined ? parseInt(hexadecimal, 16) : Number(decimal);
  return isCharacter(code) ? String.fromCodePoint(code) : undefined;
}

/** Halves of surrogate pairs are no characters. */
function isCharacter(code: number): boolean {
  // NaN fails these comparisons too, so a malformed number stays as written.
  return code > 0 && code <= MAX_CODE_POINT && (code < 0xd800 || code > 0xdfff);
}
