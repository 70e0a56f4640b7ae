import { decodeText } from './decode_text.ts';
import type { StartTag } from './xmltv_event_sink.ts';

const [BLANK, EQUALS] = [0x20, 0x3d];

/** The first attribute with exactly this name; none when the tag has none. */
export function attributeValue(tag: StartTag, name: string): string | undefined {
  const { bytes, values, valuesEnd } = tag;
  for (let index = 0; index < valuesEnd; index += 2) {
    const start = values[index] ?? 0;
    if (isNamed(bytes, start - 1, name)) return decodeText(bytes, start, values[index + 1] ?? 0);
  }
  return undefined;
}

/** Whether the quote belongs to that name, with or without blanks around the "=". */
function isNamed(bytes: Uint8Array, quoteAt: number, name: string): boolean {
  const equals = skipBlanksBefore(bytes, quoteAt);
  if (bytes[equals - 1] !== EQUALS) return false;
  const start = skipBlanksBefore(bytes, equals - 1) - name.length;
  if (!isBlank(bytes[start - 1])) return false;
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

function isBlank(byte = BLANK + 1): boolean {
  return byte <= BLANK;
}
