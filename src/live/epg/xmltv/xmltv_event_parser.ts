/*
 * Gathers channels and programmes from the tags and texts of an XMLTV guide and hands each to the
 * `GuideCollector` at its end tag. At most one text is open at a time, described by `open`,
 * `field` and `collected`, and `wantsText` asks the reader for text while there is one.
 * `finishText` closes it and stores it in the current channel or programme, so it has to run
 * before either is handed over.
 */
import { attributeValue } from './attribute_value.ts';
import { ElementNames } from './element_names.ts';
import type { FoundProgramme, GuideCollector } from './guide_collector.ts';
import { parseXmltvTime } from './parse_xmltv_time.ts';
import type { StartTag, XmltvEventSink } from './xmltv_event_sink.ts';

/** All that is read of a guide. */
export const XMLTV_ELEMENTS = new ElementNames([
  'channel',
  'display-name',
  'programme',
  'title',
  'desc',
  'category',
  'episode-num',
  'rating',
  'value',
]);

type Field = 'title' | 'description' | 'genre' | 'episode' | 'rating';

/** Picks channels and programmes out of a guide while it arrives. */
export class XmltvEventParser implements XmltvEventSink {
  readonly elements = XMLTV_ELEMENTS;
  private channel?: { readonly id: string; readonly names: string[] };
  private programme?: FoundProgramme;
  private inRating = false;
  /** The element whose text is being collected, and where that text goes. */
  private open?: string;
  private field?: Field;
  private collected = '';

  constructor(private readonly collector: GuideCollector) {}

  get wantsText(): boolean {
    return this.open !== undefined;
  }

  startElement(name: string, tag: StartTag): void {
    switch (name) {
      case 'channel':
        this.channel = { id: attributeValue(tag, 'id') ?? '', names: [] };
        return;
      case 'display-name':
        if (this.channel) this.collect(name);
        return;
      case 'programme':
        // A text left open by the programme before would otherwise be stored in this one by the
        // next `finishText`, which also clears what remains in `collected`.
        this.open = undefined;
        this.inRating = false;
        this.programme = foundProgramme(tag);
        return;
      case 'title':
        return this.collectOnce(name, 'title');
      case 'desc':
        return this.collectOnce(name, 'description');
      case 'category':
        return this.collectOnce(name, 'genre');
      case 'episode-num':
        return this.collectOnce(name, 'episode');
      case 'rating':
        this.inRating = true;
        return;
      case 'value':
        // In XMLTV a `value` also stands in `star-rating`, which isn't among the elements here, so
        // one outside a `rating` is ignored.
        if (this.inRating) this.collectOnce(name, 'rating');
    }
  }

  endElement(name: string): void {
    if (name === this.open) {
      this.finishText();
    } else if (name === 'programme') {
      // A title closed by a wrong tag is still open here and would be missing from the programme.
      this.finishText();
      if (this.programme) this.collector.addProgramme(this.programme);
      this.programme = undefined;
    } else if (name === 'channel') {
      this.finishText();
      if (this.channel) this.collector.addChannel(this.channel.id, this.channel.names);
      this.channel = undefined;
    } else if (name === 'rating') {
      // Ends a `value` that has no end tag of its own, but leaves another open text alone.
      if (this.field === 'rating') this.finishText();
      this.inRating = false;
    }
  }

  text(text: string): void {
    this.collected += text;
  }

  /** Of several elements of a kind the first with a text counts. */
  private collectOnce(name: string, field: Field): void {
    const { programme } = this;
    if (programme && !programme[field] && this.collector.hasPlaceFor(programme)) {
      this.collect(name, field);
    }
  }

  /** Some guides close an element with a wrong tag: the next one ends it as well. */
  private collect(name: string, field?: Field): void {
    this.finishText();
    this.open = name;
    this.field = field;
  }

  private finishText(): void {
    // Trimmed as a whole, since a space at the edge of a piece may belong inside: "Late " and
    // "News" make "Late News".
    const text = this.open === undefined ? '' : this.collected.trim();
    this.open = undefined;
    this.collected = '';
    if (text === '') return;
    if (!this.field) this.channel?.names.push(text);
    else if (this.programme) this.programme[this.field] = text;
  }
}

/**
 * An absent attribute is read as empty text. The empty title counts as not found yet in
 * `collectOnce`, so the first one with a text fills it.
 */
function foundProgramme(tag: StartTag): FoundProgramme {
  return {
    channelKey: (attributeValue(tag, 'channel') ?? '').trim(),
    startMs: parseXmltvTime(attributeValue(tag, 'start') ?? ''),
    endMs: parseXmltvTime(attributeValue(tag, 'stop') ?? ''),
    title: '',
    description: undefined,
    genre: undefined,
    episode: undefined,
    rating: undefined,
  };
}
