/** Hears what an `XmlEventReader` finds, in the order of the document. */
export interface XmltvEventSink {
  /** `attributes` is the tag's text behind its name: see `attributeValue`. */
  startElement(name: string, attributes: string): void;
  /** Follows at once where an element closes itself. */
  endElement(name: string): void;
  /** A text may come in several pieces. */
  text(text: string): void;
  /** Texts that nobody wants are passed over unread. */
  readonly wantsText: boolean;
}
