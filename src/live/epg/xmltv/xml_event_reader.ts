import { DocumentTexts } from './document_texts.ts';
import { holdsAt } from './element_names.ts';
import type { StartTag, XmltvEventSink } from './xmltv_event_sink.ts';

/** What is longer without its end is no tag, or no text of a guide. */
const MAX_LENGTH = 65_536;

const [EXCLAMATION, QUESTION, SLASH, LESS, GREATER] = [0x21, 0x3f, 0x2f, 0x3c, 0x3e];
const [QUOTE, APOSTROPHE] = [0x22, 0x27];
const COMMENT = asciiBytes('<!--');
const COMMENT_END = asciiBytes('-->');
const XML_DECLARATION = asciiBytes('<?xml ');
const DECLARATION_END = asciiBytes('>');
const CDATA = asciiBytes('<![CDATA[');
const CDATA_END = asciiBytes(']]>');

const UNFINISHED = -1;
const NO_MARKUP = -2;

/** One for all tags: a guide has millions of them. */
interface OpenTag extends StartTag {
  bytes: Uint8Array;
  readonly values: number[];
  valuesEnd: number;
}

/**
 * Reads XML that arrives in pieces, and goes on whatever guides get wrong: end tags that fit nothing,
 * bare "<" and "&", quotes that nobody closed.
 */
export class XmlEventReader {
  private rest = new Uint8Array();
  /** The end of the comment or declaration that is being passed over. */
  private skippedUntil?: Uint8Array;
  private readonly texts = new DocumentTexts();
  private readonly tag: OpenTag = {
    bytes: this.rest,
    texts: this.texts,
    values: [],
    valuesEnd: 0,
  };

  constructor(private readonly sink: XmltvEventSink) {}

  write(piece: Uint8Array): void {
    const bytes = new Uint8Array(this.rest.length + piece.length);
    bytes.set(this.rest);
    bytes.set(piece, this.rest.length);
    this.rest = bytes.slice(this.read(bytes));
  }

  /** Fails when the document stops in the middle of its markup. */
  end(): void {
    if (this.skippedUntil || this.rest[0] === LESS) {
      throw new SyntaxError('The document ends in the middle of its markup.');
    }
  }

  /** Tells all that is complete, and answers where the rest begins. */
  private read(bytes: Uint8Array): number {
    let at = 0;
    while (at < bytes.length) {
      if (this.skippedUntil) {
        at = this.skip(bytes, at, this.skippedUntil);
        if (this.skippedUntil) return at;
      }
      const markup = findByte(bytes, LESS, at);
      const isWhole = markup < bytes.length || markup - at > MAX_LENGTH;
      if (this.sink.wantsText && markup > at) {
        if (!isWhole) return at;
        this.sink.text(this.texts.read(bytes, at, markup));
      }
      if (markup === bytes.length) return markup;
      const end = this.readMarkup(bytes, markup);
      if (end === UNFINISHED && bytes.length - markup < MAX_LENGTH) return markup;
      if (end < 0 && this.sink.wantsText) this.sink.text('<');
      at = end < 0 ? markup + 1 : end;
    }
    return at;
  }

  private readMarkup(bytes: Uint8Array, at: number): number {
    const next = bytes[at + 1];
    if (next === undefined) return UNFINISHED;
    if (next === EXCLAMATION || next === QUESTION) return this.readDeclaration(bytes, at);
    if (next !== SLASH && !startsName(next)) return NO_MARKUP;
    const nameAt = next === SLASH ? at + 2 : at + 1;
    const nameEnd = findNameEnd(bytes, nameAt);
    const end = findTagEnd(bytes, nameEnd, this.tag);
    if (end < 0) return end;
    const name = this.sink.elements.find(bytes, nameAt, nameEnd);
    if (name !== undefined) this.tellTag(name, bytes, next === SLASH, end);
    return end + 1;
  }

  private tellTag(name: string, bytes: Uint8Array, isEndTag: boolean, end: number): void {
    if (!isEndTag) {
      this.tag.bytes = bytes;
      this.sink.startElement(name, this.tag);
    }
    if (isEndTag || bytes[end - 1] === SLASH) this.sink.endElement(name);
  }

  private readDeclaration(bytes: Uint8Array, at: number): number {
    if (bytes.length < at + CDATA.length) return UNFINISHED;
    if (holdsAt(bytes, at, CDATA)) return this.readCdata(bytes, at + CDATA.length);
    if (holdsAt(bytes, at, XML_DECLARATION)) return this.readXmlDeclaration(bytes, at);
    const isComment = holdsAt(bytes, at, COMMENT);
    if (!isComment && !startsName(bytes[at + 2] ?? 0)) return NO_MARKUP;
    this.skippedUntil = isComment ? COMMENT_END : DECLARATION_END;
    return at + (isComment ? COMMENT.length : 2);
  }

  /** Guides that are put together from several may have one before each. */
  private readXmlDeclaration(bytes: Uint8Array, at: number): number {
    const end = findBytes(bytes, DECLARATION_END, at);
    if (end < 0) return UNFINISHED;
    this.texts.declare(this.texts.readPlain(bytes, at, end));
    return end + DECLARATION_END.length;
  }

  private readCdata(bytes: Uint8Array, at: number): number {
    const end = findBytes(bytes, CDATA_END, at);
    if (end < 0) return UNFINISHED;
    if (this.sink.wantsText) this.sink.text(this.texts.readPlain(bytes, at, end));
    return end + CDATA_END.length;
  }

  private skip(bytes: Uint8Array, at: number, ending: Uint8Array): number {
    const end = findBytes(bytes, ending, at);
    // A part of the ending may be there already.
    if (end < 0) return Math.max(at, bytes.length - ending.length + 1);
    this.skippedUntil = undefined;
    return end + ending.length;
  }
}

/** A "<" can't stand in a tag: what it interrupts was no tag, or has a quote that nobody closed. */
function findTagEnd(bytes: Uint8Array, from: number, tag: OpenTag): number {
  tag.valuesEnd = 0;
  let quote = 0;
  let valueStart = 0;
  let firstEnd = NO_MARKUP;
  const { length } = bytes;
  for (let index = from; index < length; index++) {
    const byte = bytes[index] ?? 0;
    // Most are letters.
    if (byte > GREATER) continue;
    if (byte === GREATER) {
      if (quote === 0) return index;
      if (firstEnd === NO_MARKUP) firstEnd = index;
    } else if (byte === LESS) {
      if (quote === 0 || firstEnd !== NO_MARKUP) return firstEnd;
    } else if (byte === QUOTE || byte === APOSTROPHE) {
      if (quote === 0) {
        quote = byte;
        valueStart = index + 1;
      } else if (quote === byte) {
        quote = 0;
        firstEnd = NO_MARKUP;
        tag.values[tag.valuesEnd++] = valueStart;
        tag.values[tag.valuesEnd++] = index;
      }
    }
  }
  return UNFINISHED;
}

/** Whatever can't stand in a name ends it. */
function findNameEnd(bytes: Uint8Array, from: number): number {
  let at = from;
  while (isNamePart(bytes[at] ?? 0)) at++;
  return at;
}

/** The end when there is none. */
function findByte(bytes: Uint8Array, wanted: number, from: number): number {
  const { length } = bytes;
  let at = from;
  while (at < length && bytes[at] !== wanted) at++;
  return at;
}

function findBytes(bytes: Uint8Array, wanted: Uint8Array, from: number): number {
  for (let at = from; at <= bytes.length - wanted.length; at++) {
    if (holdsAt(bytes, at, wanted)) return at;
  }
  return -1;
}

/** Letters, "_", ":" and everything beyond ASCII. */
function startsName(byte: number): boolean {
  const lower = byte | 0x20;
  return (lower >= 0x61 && lower <= 0x7a) || byte === 0x5f || byte === 0x3a || byte >= 0x80;
}

function isNamePart(byte: number): boolean {
  return byte > GREATER || (byte > SLASH && byte < LESS) || byte === 0x2d || byte === 0x2e;
}

function asciiBytes(text: string): Uint8Array {
  return new TextEncoder().encode(text);
}
