import { isJsonObject, type JsonObject, textIn } from '../../../platform/json/json_object.ts';

/** One way to play a title, as an addon offers it. */
export interface StremioStream {
  /** Some streams need other programs, and have none. */
  readonly url?: string;
  readonly title?: string;
  readonly name?: string;
  readonly description?: string;
  readonly behaviorHints?: JsonObject;
}

export function readStream(json: JsonObject): StremioStream {
  const { url, behaviorHints } = json;
  return {
    url: typeof url === 'string' ? url : undefined,
    title: textIn(json, 'title'),
    name: textIn(json, 'name'),
    description: textIn(json, 'description'),
    behaviorHints: isJsonObject(behaviorHints) ? behaviorHints : undefined,
  };
}
