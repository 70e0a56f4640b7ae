import { decodeEntities, XML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import { RepeatedTexts } from './repeated_texts.ts';

const decoder = new TextDecoder();
const texts = new RepeatedTexts((bytes) => decodeEntities(decoder.decode(bytes), XML_ENTITIES));

/** Guides are read as UTF-8 whatever they declare; what is none becomes U+FFFD. */
export function decodeText(bytes: Uint8Array, start: number, end: number): string {
  return texts.read(bytes, start, end);
}

export function decodePlainText(bytes: Uint8Array, start: number, end: number): string {
  return decoder.decode(bytes.subarray(start, end));
}
