import { RepeatedTexts } from './repeated_texts.ts';

const NAMED = new Map([
  ['amp', '&'],
  ['apos', "'"],
  ['gt', '>'],
  ['lt', '<'],
  ['quot', '"'],
]);
const NUMBER = /^#(?:(\d+)|[xX]([\da-fA-F]+))$/;
const MAX_CODE_POINT = 0x10ffff;

const decoder = new TextDecoder();
const texts = new RepeatedTexts((bytes) => decodeEntities(decoder.decode(bytes)));

/** Guides are read as UTF-8 whatever they declare; what is none becomes U+FFFD. */
export function decodeText(bytes: Uint8Array, start: number, end: number): string {
  return texts.read(bytes, start, end);
}

export function decodePlainText(bytes: Uint8Array, start: number, end: number): string {
  return decoder.decode(bytes.subarray(start, end));
}

/** Entities that XML doesn't know by itself stay as written. */
function decodeEntities(text: string): string {
  let start = text.indexOf('&');
  if (start < 0) return text;
  let decoded = text.slice(0, start);
  while (start >= 0) {
    const end = text.indexOf(';', start);
    const character = end < 0 ? undefined : characterOf(text.slice(start + 1, end));
    const next = text.indexOf('&', start + 1);
    const rest = character === undefined ? start : end + 1;
    decoded += (character ?? '') + text.slice(rest, next < 0 ? undefined : next);
    start = next;
  }
  return decoded;
}

function characterOf(reference: string): string | undefined {
  if (!reference.startsWith('#')) return NAMED.get(reference);
  const [, decimal, hexadecimal = ''] = NUMBER.exec(reference) ?? [];
  const code = decimal === undefined ? parseInt(hexadecimal, 16) : Number(decimal);
  return isCharacter(code) ? String.fromCodePoint(code) : undefined;
}

/** Halves of surrogate pairs are no characters. */
function isCharacter(code: number): boolean {
  return code > 0 && code <= MAX_CODE_POINT && (code < 0xd800 || code > 0xdfff);
}
