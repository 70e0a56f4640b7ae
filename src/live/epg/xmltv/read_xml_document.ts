import { DocumentTexts } from './document_texts.ts';
import type { ElementNames } from './element_names.ts';
import { XmlEventReader } from './xml_event_reader.ts';
import type { StartTag, XmltvEventSink } from './xmltv_event_sink.ts';

/** An element of a document that is in memory as a whole. */
export class XmlElement {
  readonly content: (XmlElement | string)[] = [];

  constructor(
    readonly name: string,
    /** `attributeValue` reads it at any time. */
    readonly tag: StartTag,
  ) {}

  get children(): readonly XmlElement[] {
    return this.content.filter((item) => typeof item !== 'string');
  }

  /** All text inside, joined. */
  get text(): string {
    return this.content.map((item) => (typeof item === 'string' ? item : item.text)).join('');
  }

  child(name: string): XmlElement | undefined {
    return this.children.find((child) => child.name === name);
  }

  /** Elements of this name at any depth, in the order of the document. */
  all(name: string): XmlElement[] {
    return this.children.flatMap((child) => [
      ...(child.name === name ? [child] : []),
      ...child.all(name),
    ]);
  }
}

/** Only the given elements become parts of the tree. */
export function readXmlDocument(text: string, elements: ElementNames): XmlElement {
  const tree = new TreeBuilder(elements);
  const reader = new XmlEventReader(tree);
  reader.write(new TextEncoder().encode(text));
  reader.end();
  return tree.root;
}

class TreeBuilder implements XmltvEventSink {
  readonly wantsText = true;
  readonly root = new XmlElement('', {
    bytes: new Uint8Array(),
    texts: new DocumentTexts(),
    values: [],
    valuesEnd: 0,
  });
  private readonly open = [this.root];

  constructor(readonly elements: ElementNames) {}

  startElement(name: string, tag: StartTag): void {
    const values = tag.values.slice(0, tag.valuesEnd);
    const element = new XmlElement(name, { ...tag, values });
    this.current.content.push(element);
    this.open.push(element);
  }

  /** Ends what was left open inside as well; a tag that ends nothing is passed over. */
  endElement(name: string): void {
    const index = this.open.findLastIndex((element) => element.name === name);
    if (index > 0) this.open.length = index;
  }

  text(text: string): void {
    this.current.content.push(text);
  }

  private get current(): XmlElement {
    return this.open.at(-1) ?? this.root;
  }
}
