import {
  type JsonObject,
  objectMember,
  optionalNumber,
  optionalText,
} from '../../../platform/json/json_object.ts';

/** One way to play a title, as an addon offers it. */
export interface StremioStream {
  readonly url?: string;
  readonly title?: string;
  readonly name?: string;
  readonly description?: string;
  readonly behaviorHints?: JsonObject;
}

export function readStream(json: JsonObject): StremioStream {
  optionalText(json, 'infoHash');
  optionalNumber(json, 'fileIdx');
  const hints = json['behaviorHints'] ?? undefined;
  return {
    url: optionalText(json, 'url'),
    title: optionalText(json, 'title'),
    name: optionalText(json, 'name'),
    description: optionalText(json, 'description'),
    behaviorHints: hints === undefined ? undefined : objectMember(json, 'behaviorHints'),
  };
}
