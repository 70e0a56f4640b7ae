import { decodeEntities, XML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import { decodeUnlabelled } from '../../../platform/streams/latin_1.ts';
import { RepeatedTexts } from './repeated_texts.ts';

const ENCODING = /\sencoding\s*=\s*["']\s*([^\s"']+)/;
const GOOD_LETTERS = /[^\0-\x7F\uFFFD]/g;
const BROKEN_LETTERS = /\uFFFD/g;
/** Letters that are UTF-8 by chance only: "RÓŻA" in capitals is. */
const FEW_LETTERS = 2;

const utf8 = new TextDecoder();

/**
 * Reads the texts of one document. What guides declare is often wrong, and some are put together from
 * several: each text tells for itself whether it is UTF-8, and the declaration what it is otherwise.
 */
export class DocumentTexts {
  private texts = this.begin();
  private named?: InstanceType<typeof TextDecoder>;
  private wasUtf8?: boolean;

  /** Hears what stands in the "<?xml …?>" before the texts that follow. */
  declare(declaration: string): void {
    const [, encoding] = ENCODING.exec(declaration) ?? [];
    this.named = decoderCalled(encoding);
    this.wasUtf8 = undefined;
    this.texts = this.begin();
  }

  read(bytes: Uint8Array, start: number, end: number): string {
    return this.texts.read(bytes, start, end);
  }

  /** As it stands there, "&amp;" too. */
  readPlain(bytes: Uint8Array, start: number, end: number): string {
    return this.decode(bytes.subarray(start, end));
  }

  private begin(): RepeatedTexts {
    return new RepeatedTexts((bytes) => decodeEntities(this.decode(bytes), XML_ENTITIES));
  }

  private decode(bytes: Uint8Array): string {
    if (!this.named) return decodeUnlabelled(bytes);
    const text = utf8.decode(bytes);
    const good = text.match(GOOD_LETTERS)?.length ?? 0;
    const broken = text.match(BROKEN_LETTERS)?.length ?? 0;
    if (good + broken === 0) return text;
    // A text of few letters is like the one before it.
    const needed = this.wasUtf8 === false ? FEW_LETTERS : 0;
    this.wasUtf8 = good - broken > needed;
    return this.wasUtf8 ? text : this.named.decode(bytes);
  }
}

/** None for UTF-8 and Latin-1, which are told apart without it, and for a name that nobody knows. */
function decoderCalled(encoding = 'utf-8'): InstanceType<typeof TextDecoder> | undefined {
  try {
    const decoder = new TextDecoder(encoding);
    return /^utf-|^windows-1252$/.test(decoder.encoding) ? undefined : decoder;
  } catch {
    return undefined;
  }
}
