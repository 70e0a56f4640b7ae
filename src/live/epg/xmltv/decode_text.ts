import { decodeEntities, XML_ENTITIES } from '../../../platform/markup/decode_entities.ts';
import { decodeUnlabelled } from '../../../platform/streams/latin_1.ts';
import { RepeatedTexts } from './repeated_texts.ts';

const texts = new RepeatedTexts((bytes) => decodeEntities(decodeUnlabelled(bytes), XML_ENTITIES));

/** What guides declare is often wrong, and some are put together from several: each text tells for itself. */
export function decodeText(bytes: Uint8Array, start: number, end: number): string {
  return texts.read(bytes, start, end);
}

export function decodePlainText(bytes: Uint8Array, start: number, end: number): string {
  return decodeUnlabelled(bytes.subarray(start, end));
}
