import { decodeEntities } from './decode_entities.ts';

const [QUOTE, APOSTROPHE, EQUALS, BLANK] = [0x22, 0x27, 0x3d, 0x20];

/** The first attribute with exactly this name, from the text of a tag; none when it has none. */
export function attributeValue(attributes: string, name: string): string | undefined {
  let at = 0;
  while (at < attributes.length) {
    const nameAt = skipBlanks(attributes, at);
    const equals = find(attributes, EQUALS, nameAt);
    const valueAt = skipBlanks(attributes, equals + 1);
    const quote = attributes.charCodeAt(valueAt);
    // What has no quotes around it is no value.
    const isQuoted = quote === QUOTE || quote === APOSTROPHE;
    const end = isQuoted ? find(attributes, quote, valueAt + 1) : valueAt;
    const isNamed =
      attributes.startsWith(name, nameAt) &&
      skipBlanks(attributes, nameAt + name.length) === equals;
    if (isNamed && isQuoted && end < attributes.length) {
      return decodeEntities(attributes.slice(valueAt + 1, end));
    }
    at = end + 1;
  }
  return undefined;
}

/** Tags are short and come by the million: looking at each character is faster than `indexOf`. */
function find(text: string, code: number, from: number): number {
  let at = from;
  while (at < text.length && text.charCodeAt(at) !== code) at++;
  return at;
}

function skipBlanks(text: string, from: number): number {
  let at = from;
  while (text.charCodeAt(at) <= BLANK) at++;
  return at;
}
