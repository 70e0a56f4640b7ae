import type { StartTag } from './xmltv_event_sink.ts';

const [BLANK, EQUALS] = [0x20, 0x3d];
const [QUOTE, APOSTROPHE] = [0x22, 0x27];

/** The first attribute with exactly this name; none when the tag has none. */
export function attributeValue(tag: StartTag, name: string): string | undefined {
  const { bytes, texts, values, valuesEnd } = tag;
  for (let index = 0; index < valuesEnd; index += 2) {
    const start = values[index] ?? 0;
    if (isNamed(bytes, start - 1, name)) return texts.read(bytes, start, values[index + 1] ?? 0);
  }
  return undefined;
}

/** Whether the quote belongs to that name, with or without blanks around the "=". */
function isNamed(bytes: Uint8Array, quoteAt: number, name: string): boolean {
  const equals = skipBlanksBefore(bytes, quoteAt);
  if (bytes[equals - 1] !== EQUALS) return false;
  const start = skipBlanksBefore(bytes, equals - 1) - name.length;
  if (!endsAttribute(bytes[start - 1])) return false;
  for (let index = 0; index < name.length; index++) {
    if (bytes[start + index] !== name.charCodeAt(index)) return false;
  }
  return true;
}

function skipBlanksBefore(bytes: Uint8Array, from: number): number {
  let at = from;
  while (isBlank(bytes[at - 1])) at--;
  return at;
}

/** Some guides leave no blank between a value and the next name. */
function endsAttribute(byte?: number): boolean {
  return isBlank(byte) || byte === QUOTE || byte === APOSTROPHE;
}

function isBlank(byte = BLANK + 1): boolean {
  return byte <= BLANK;
}
