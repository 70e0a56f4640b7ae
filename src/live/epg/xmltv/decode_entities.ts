const NAMED: Readonly<Record<string, string>> = { amp: '&', apos: "'", gt: '>', lt: '<', quot: '"' };
const REFERENCE = /&(?:(amp|apos|gt|lt|quot)|#(\d+)|#[xX]([\da-fA-F]+));/g;
const MAX_CODE_POINT = 0x10ffff;

/** Entities that XML doesn't know by itself stay as written. */
export function decodeEntities(text: string): string {
  if (!text.includes('&')) return text;
  return text.replace(
    REFERENCE,
    (reference, name?: string, decimal?: string, hexadecimal?: string) => {
      if (name !== undefined) return NAMED[name] ?? reference;
      const code = decimal === undefined ? parseInt(hexadecimal ?? '', 16) : Number(decimal);
      return isCharacter(code) ? String.fromCodePoint(code) : reference;
    },
  );
}

/** Halves of surrogate pairs are no characters. */
function isCharacter(code: number): boolean {
  return code > 0 && code <= MAX_CODE_POINT && (code < 0xd800 || code > 0xdfff);
}
