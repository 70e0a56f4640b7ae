/** A start tag in the text around it, good until the next one: see `attributeValue`. */
export interface StartTag {
  readonly text: string;
  /** Where the value of each attribute begins and ends, without its quotes, in pairs. */
  readonly values: readonly number[];
  /** What lies behind belongs to an earlier tag. */
  readonly valuesEnd: number;
}

/** Hears what an `XmlEventReader` finds, in the order of the document. */
export interface XmltvEventSink {
  /** Texts that nobody wants are passed over unread. */
  readonly wantsText: boolean;
  startElement(name: string, tag: StartTag): void;
  /** Follows at once where an element closes itself. */
  endElement(name: string): void;
  /** A text may come in several pieces. */
  text(text: string): void;
}
