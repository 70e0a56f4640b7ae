import { attributeValue } from './attribute_value.ts';
import type { FoundProgramme, GuideCollector } from './guide_collector.ts';
import { ownCopy } from './own_copy.ts';
import { parseXmltvTime } from './parse_xmltv_time.ts';
import type { StartTag, XmltvEventSink } from './xmltv_event_sink.ts';

/** Where the texts of a programme's elements go. */
const FIELDS = {
  title: 'title',
  desc: 'description',
  category: 'genre',
  'episode-num': 'episode',
  value: 'rating',
} as const;

type ProgrammeElement = keyof typeof FIELDS;

/** Picks channels and programmes out of a guide while it arrives. */
export class XmltvEventParser implements XmltvEventSink {
  private channel?: { readonly id: string; readonly names: string[] };
  private programme?: FoundProgramme;
  private inRating = false;
  /** The element whose text is being collected. */
  private open?: 'display-name' | ProgrammeElement;
  private collected = '';
  /** Programmes of one channel share its key. */
  private readonly keys = new Map<string, string>();

  constructor(private readonly collector: GuideCollector) {}

  get wantsText(): boolean {
    return this.open !== undefined;
  }

  startElement(name: string, tag: StartTag): void {
    switch (name) {
      case 'channel':
        this.channel = { id: ownCopy(attributeValue(tag, 'id') ?? ''), names: [] };
        break;
      case 'programme':
        this.open = undefined;
        this.inRating = false;
        this.programme = this.foundProgramme(tag);
        break;
      case 'display-name':
        if (this.channel) this.collect(name);
        break;
      case 'rating':
        this.inRating = true;
        break;
      case 'value':
        if (this.inRating) this.collectOnce(name);
        break;
      case 'title':
      case 'desc':
      case 'category':
      case 'episode-num':
        this.collectOnce(name);
        break;
    }
  }

  endElement(name: string): void {
    if (name === this.open) {
      this.finishText();
    } else if (name === 'programme') {
      this.finishText();
      if (this.programme) this.collector.addProgramme(this.programme);
      this.programme = undefined;
    } else if (name === 'channel') {
      this.finishText();
      if (this.channel) this.collector.addChannel(this.channel.id, this.channel.names);
      this.channel = undefined;
    } else if (name === 'rating') {
      this.inRating = false;
    }
  }

  text(text: string): void {
    this.collected += text;
  }

  private foundProgramme(tag: StartTag): FoundProgramme {
    return {
      channelKey: this.sharedKey((attributeValue(tag, 'channel') ?? '').trim()),
      startMs: parseXmltvTime(attributeValue(tag, 'start') ?? ''),
      endMs: parseXmltvTime(attributeValue(tag, 'stop') ?? ''),
      title: '',
      description: undefined,
      genre: undefined,
      episode: undefined,
      rating: undefined,
    };
  }

  private sharedKey(key: string): string {
    const known = this.keys.get(key);
    if (known !== undefined) return known;
    const own = ownCopy(key);
    this.keys.set(own, own);
    return own;
  }

  /** Of several elements of a kind the first with a text counts. */
  private collectOnce(name: ProgrammeElement): void {
    const { programme } = this;
    if (programme && !programme[FIELDS[name]] && this.collector.hasPlaceFor(programme)) {
      this.collect(name);
    }
  }

  /** Some guides close an element with a wrong tag: the next one ends it as well. */
  private collect(name: NonNullable<typeof this.open>): void {
    this.finishText();
    this.open = name;
  }

  private finishText(): void {
    const { open, collected } = this;
    this.open = undefined;
    this.collected = '';
    const text = collected.trim();
    if (open === undefined || text === '') return;
    if (open === 'display-name') this.channel?.names.push(ownCopy(text));
    else if (this.programme) this.programme[FIELDS[open]] = ownCopy(text);
  }
}
