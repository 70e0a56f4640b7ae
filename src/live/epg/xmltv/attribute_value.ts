import { decodeEntities } from './decode_entities.ts';
import type { StartTag } from './xmltv_event_sink.ts';

const [BLANK, EQUALS] = [0x20, 0x3d];

/** The first attribute with exactly this name; none when the tag has none. */
export function attributeValue(tag: StartTag, name: string): string | undefined {
  const { text, values, valuesEnd } = tag;
  for (let index = 0; index < valuesEnd; index += 2) {
    const start = values[index] ?? 0;
    if (isNamed(text, start - 1, name)) return decodeEntities(text.slice(start, values[index + 1]));
  }
  return undefined;
}

/** Whether the quote belongs to that name, with or without blanks around the "=". */
function isNamed(text: string, quoteAt: number, name: string): boolean {
  const equals = skipBlanksBefore(text, quoteAt);
  if (text.charCodeAt(equals - 1) !== EQUALS) return false;
  const start = skipBlanksBefore(text, equals - 1) - name.length;
  return text.charCodeAt(start - 1) <= BLANK && text.startsWith(name, start);
}

function skipBlanksBefore(text: string, from: number): number {
  let at = from;
  while (text.charCodeAt(at - 1) <= BLANK) at--;
  return at;
}
