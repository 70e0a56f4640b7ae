import { type JsonObject, objectMember } from '../../platform/json/json_object.ts';

/**
 * How a source is reached, as the user typed it. Xtream: "baseUrl", "username", "password"; M3U:
 * "m3uUrl"; Stremio: "baseUrl", "recordId".
 */
export type SourceConfig = Readonly<Record<string, string>>;

/** Other programs wrote some of these maps: whatever stands in one becomes a text. */
export function readSourceConfig(json: JsonObject, name: string): SourceConfig {
  const values = (json[name] ?? undefined) === undefined ? {} : objectMember(json, name);
  return Object.fromEntries(Object.entries(values).map(([key, value]) => [key, textOf(value)]));
}

function textOf(value: unknown): string {
  return typeof value === 'string' ? value : value === null ? '' : JSON.stringify(value);
}
