import type { DocumentTexts } from './document_texts.ts';
import type { ElementNames } from './element_names.ts';

/** A start tag in the bytes around it, good until the next one: see `attributeValue`. */
export interface StartTag {
  readonly bytes: Uint8Array;
  readonly texts: DocumentTexts;
  /** Where the value of each attribute begins and ends, without its quotes, in pairs. */
  readonly values: readonly number[];
  /** What lies behind belongs to an earlier tag. */
  readonly valuesEnd: number;
}

/** Hears what an `XmlEventReader` finds, in the order of the document. */
export interface XmltvEventSink {
  /** The elements that matter. Tags of others are passed over, and their texts belong to what is around. */
  readonly elements: ElementNames;
  /** Texts that nobody wants are passed over unread. */
  readonly wantsText: boolean;
  startElement(name: string, tag: StartTag): void;
  /** Follows at once where an element closes itself. */
  endElement(name: string): void;
  /** A text may come in several pieces. */
  text(text: string): void;
}
