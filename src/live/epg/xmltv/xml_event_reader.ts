import { decodeEntities } from './decode_entities.ts';
import type { StartTag, XmltvEventSink } from './xmltv_event_sink.ts';

/** Longer ones are no tags, but something else that holds a "<". */
const MAX_TAG_LENGTH = 65_536;
const LONGEST_REFERENCE = '&#x0010FFFF;'.length;
const CDATA = '<![CDATA[';

const [EXCLAMATION, QUESTION, SLASH, LESS, GREATER] = [0x21, 0x3f, 0x2f, 0x3c, 0x3e];
const [QUOTE, APOSTROPHE] = [0x22, 0x27];
const UNFINISHED = -1;
const NO_TAG = -2;

/** Text that no tag can end: a comment, a declaration, or text as written. */
interface Section {
  readonly ending: string;
  readonly isText: boolean;
}

/** One for all tags: a guide has millions of them. */
interface OpenTag extends StartTag {
  text: string;
  readonly values: number[];
  valuesEnd: number;
}

/**
 * Reads XML that arrives in pieces, and goes on whatever guides get wrong: end tags that fit nothing,
 * bare "<" and "&", quotes that nobody closed.
 */
export class XmlEventReader {
  private rest = '';
  private section?: Section;
  private readonly tag: OpenTag = { text: '', values: [], valuesEnd: 0 };

  constructor(private readonly sink: XmltvEventSink) {}

  write(piece: string): void {
    let at = 0;
    // Only the rest is joined with what completes it: whole pieces are read faster as they are.
    while (this.rest !== '' && at < piece.length) {
      const end = piece.indexOf('>', at) + 1 || piece.length;
      const text = this.rest + piece.slice(at, end);
      this.rest = text.slice(this.read(text, 0));
      at = end;
    }
    if (at < piece.length) this.rest = piece.slice(this.read(piece, at));
  }

  /** Fails when the document stops in the middle of a tag or a section. */
  end(): void {
    if (this.section || this.rest.startsWith('<')) {
      throw new SyntaxError('The document ends in the middle of its markup.');
    }
    this.tell(this.rest);
    this.rest = '';
  }

  /** Tells all that is complete, and answers where the rest begins. */
  private read(text: string, from: number): number {
    let at = from;
    for (;;) {
      if (this.section) at = this.readSection(text, at, this.section);
      if (this.section) return at;
      const markup = text.indexOf('<', at);
      if (markup < 0) return this.readLastText(text, at);
      if (markup > at && this.sink.wantsText) this.tell(text.slice(at, markup));
      const end = this.readMarkup(text, markup);
      if (end === UNFINISHED) return markup;
      if (end === NO_TAG) this.tell('<');
      at = end === NO_TAG ? markup + 1 : end;
    }
  }

  /** An entity at its end may be a half one. */
  private readLastText(text: string, at: number): number {
    const reference = text.lastIndexOf('&');
    const mayBeHalf = reference >= Math.max(at, text.length - LONGEST_REFERENCE);
    const isHalf = mayBeHalf && !text.includes(';', reference);
    const end = isHalf ? reference : text.length;
    this.tell(text.slice(at, end));
    return end;
  }

  private readMarkup(text: string, at: number): number {
    const next = text.charCodeAt(at + 1);
    if (Number.isNaN(next)) return UNFINISHED;
    if (next === EXCLAMATION || next === QUESTION) return this.openSection(text, at);
    const end = next === SLASH || startsName(next) ? findTagEnd(text, at, this.tag) : NO_TAG;
    if (end === UNFINISHED || end === NO_TAG) return end;
    if (next === SLASH) this.sink.endElement(text.slice(at + 2, findNameEnd(text, at + 2)));
    else this.readStartTag(text, at + 1, end);
    return end + 1;
  }

  private readStartTag(text: string, at: number, end: number): void {
    const name = text.slice(at, findNameEnd(text, at));
    this.tag.text = text;
    this.sink.startElement(name, this.tag);
    if (text.charCodeAt(end - 1) === SLASH) this.sink.endElement(name);
  }

  private openSection(text: string, at: number): number {
    if (text.startsWith('<!--', at)) return this.enter({ ending: '-->', isText: false }, at + 4);
    if (text.startsWith(CDATA, at)) {
      return this.enter({ ending: ']]>', isText: true }, at + CDATA.length);
    }
    const start = text.slice(at, at + CDATA.length);
    if (CDATA.startsWith(start) || '<!--'.startsWith(start)) return UNFINISHED;
    const isDeclaration = startsName(text.charCodeAt(at + 2));
    return isDeclaration ? this.enter({ ending: '>', isText: false }, at + 2) : NO_TAG;
  }

  private enter(section: Section, at: number): number {
    this.section = section;
    return at;
  }

  private readSection(text: string, at: number, { ending, isText }: Section): number {
    const found = text.indexOf(ending, at);
    const end = found < 0 ? Math.max(at, text.length - ending.length + 1) : found;
    if (isText && this.sink.wantsText) this.sink.text(text.slice(at, end));
    if (found < 0) return end;
    this.section = undefined;
    return found + ending.length;
  }

  private tell(text: string): void {
    if (text !== '' && this.sink.wantsText) this.sink.text(decodeEntities(text));
  }
}

/** A "<" can't stand in a tag: what it interrupts was no tag, or has a quote that nobody closed. */
function findTagEnd(text: string, at: number, tag: OpenTag): number {
  tag.valuesEnd = 0;
  let quote = 0;
  let valueStart = 0;
  let firstEnd = NO_TAG;
  for (let index = at + 1; index < text.length; index++) {
    const code = text.charCodeAt(index);
    if (code === GREATER) {
      if (quote === 0) return index;
      if (firstEnd === NO_TAG) firstEnd = index;
    } else if (code === LESS) {
      if (quote === 0 || firstEnd !== NO_TAG) return firstEnd;
    } else if (code === QUOTE || code === APOSTROPHE) {
      if (quote === 0) {
        quote = code;
        valueStart = index + 1;
      } else if (quote === code) {
        quote = 0;
        firstEnd = NO_TAG;
        tag.values[tag.valuesEnd++] = valueStart;
        tag.values[tag.valuesEnd++] = index;
      }
    }
  }
  return text.length - at > MAX_TAG_LENGTH ? firstEnd : UNFINISHED;
}

function findNameEnd(text: string, at: number): number {
  let end = at;
  for (let code = text.charCodeAt(end); code > 0x20 && code !== SLASH && code !== GREATER;) {
    code = text.charCodeAt(++end);
  }
  return end;
}

/** Letters, "_", ":" and everything beyond ASCII. */
function startsName(code: number): boolean {
  const lower = code | 0x20;
  return (lower >= 0x61 && lower <= 0x7a) || code === 0x5f || code === 0x3a || code >= 0x80;
}
