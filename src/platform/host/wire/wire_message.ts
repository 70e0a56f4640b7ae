/**
 * Turns plain data into one socket message and back. On the way out, tagged swaps what JSON can't
 * hold for objects under the tag key and collects byte arrays in an Attachments; without bytes the
 * message is JSON text, otherwise it is binary. On the way in, the text is parsed and untagged
 * undoes the tags, cutting the bytes out by the positions they name. Both directions must agree on
 * the tags and on the layout: four bytes of text length, the text, then the pieces in the order
 * they were added.
 */
const TAG = '$';
/** Only a key can look like this in JSON: quotes inside of texts are escaped. */
const TAG_IN_TEXT = `"${TAG}":`;
const LENGTH_BYTES = 4;

type Tagged =
  /** Where the bytes lie behind the text. */
  | readonly ['bytes', start: number, end: number]
  | readonly ['number', string]
  | readonly ['undefined']
  | readonly ['record', Readonly<Record<string, unknown>>];

/**
 * Plain data for a socket: JSON with tags for what JSON lacks, and with the bytes of arrays behind it.
 * Anything else is refused rather than damaged.
 */
export function toWireMessage(value: unknown): string | Uint8Array<ArrayBuffer> {
  const bytes = new Attachments();
  const text = JSON.stringify(tagged(value, bytes));
  // An empty array adds no length, so it can go as text with the tag ["bytes",0,0]; the reader
  // then cuts an empty piece out of its empty bytes.
  return bytes.length === 0 ? text : bytes.behind(text);
}

export function fromWireMessage(message: string | ArrayBuffer | Uint8Array): unknown {
  if (typeof message === 'string') return parse(message, new Uint8Array());
  // Node's own buffers share their memory when they are sliced; plain arrays don't.
  const whole =
    message instanceof Uint8Array
      ? new Uint8Array(message.buffer, message.byteOffset, message.length)
      : new Uint8Array(message);
  const textLength = new DataView(whole.buffer, whole.byteOffset).getUint32(0);
  const text = whole.subarray(LENGTH_BYTES, LENGTH_BYTES + textLength);
  return parse(new TextDecoder().decode(text), whole.subarray(LENGTH_BYTES + textLength));
}

function parse(text: string, bytes: Uint8Array): unknown {
  const value = JSON.parse(text) as unknown;
  return text.includes(TAG_IN_TEXT) ? untagged(value, bytes) : value;
}

class Attachments {
  length = 0;
  private readonly pieces: Uint8Array[] = [];

  /**
   * Positions count from the end of the text, whose length is unknown until all tags are in it.
   * Pieces of 3 and 2 bytes get 0 to 3 and 3 to 5.
   */
  add(piece: Uint8Array): Tagged {
    const start = this.length;
    this.pieces.push(piece);
    this.length += piece.length;
    return ['bytes', start, this.length];
  }

  behind(text: string): Uint8Array<ArrayBuffer> {
    const start = new TextEncoder().encode(text);
    const whole = new Uint8Array(LENGTH_BYTES + start.length + this.length);
    // The length counts encoded bytes, not characters. With a text of 10 bytes and pieces of 3 and
    // 2, the message has 19 bytes and the pieces start at 14 and 17.
    new DataView(whole.buffer).setUint32(0, start.length);
    let place = LENGTH_BYTES;
    for (const piece of [start, ...this.pieces]) {
      whole.set(piece, place);
      place += piece.length;
    }
    return whole;
  }
}

/** The value itself as long as nothing in it needs a tag, so that long lists of rows cost nothing. */
function tagged(value: unknown, bytes: Attachments): unknown {
  if (typeof value === 'number') {
    return Number.isFinite(value) ? value : tag(['number', String(value)]);
  }
  if (value === null || ['string', 'boolean', 'undefined'].includes(typeof value)) return value;
  if (Array.isArray(value)) return taggedList(value, bytes);
  if (value instanceof Uint8Array) return tag(bytes.add(value));
  if (!isRecord(value)) {
    throw new TypeError(`${describe(value)} can't cross the border between app and host`);
  }
  const record = taggedRecord(value, bytes);
  // A record with the tag as a key of its own is wrapped, so that the reader doesn't take its
  // content for a tag: { $: 'x' } goes as { $: ['record', { $: 'x' }] }.
  return TAG in record ? tag(['record', record]) : record;
}

function taggedList(list: readonly unknown[], bytes: Attachments): readonly unknown[] {
  let copy: unknown[] | undefined;
  for (let index = 0; index < list.length; index++) {
    const item = list[index];
    // JSON would write undefined in a list as null, so it needs a tag here; in a record JSON
    // leaves the field out.
    const packed = item === undefined ? tag(['undefined']) : tagged(item, bytes);
    if (packed !== item) (copy ??= [...list])[index] = packed;
  }
  return copy ?? list;
}

function taggedRecord(
  record: Readonly<Record<string, unknown>>,
  bytes: Attachments,
): Readonly<Record<string, unknown>> {
  let copy: Record<string, unknown> | undefined;
  for (const key in record) {
    const packed = tagged(record[key], bytes);
    if (packed !== record[key]) (copy ??= { ...record })[key] = packed;
  }
  return copy ?? record;
}

function tag(content: Tagged): Readonly<Record<string, unknown>> {
  return { [TAG]: content };
}

function untagged(value: unknown, bytes: Uint8Array): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map((item) => untagged(item, bytes));
  if (!Object.hasOwn(value, TAG)) return untaggedFields(value, bytes);
  const content = (value as { readonly [TAG]: Tagged })[TAG];
  if (content[0] === 'bytes') return bytes.slice(content[1], content[2]);
  if (content[0] === 'number') return Number(content[1]);
  return content[0] === 'record' ? untaggedFields(content[1], bytes) : undefined;
}

function untaggedFields(record: object, bytes: Uint8Array): unknown {
  const fields = Object.entries(record).map(([key, item]) => [key, untagged(item, bytes)]);
  return Object.fromEntries(fields) as unknown;
}

export function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const prototype = Object.getPrototypeOf(value) as object | null;
  // Accepts object literals and objects without a prototype. A Date, a Map or an instance of an
  // ordinary class has a longer prototype chain and is refused.
  return prototype === null || Object.getPrototypeOf(prototype) === null;
}

function describe(value: unknown): string {
  return Object.prototype.toString.call(value).slice('[object '.length, -1);
}
