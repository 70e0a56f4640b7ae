const NAMES = [
  'group-title',
  'tvg-logo',
  'tvg-id',
  'tvg-name',
  'tvg-chno',
  'catchup',
  'catchup-days',
  'timeshift',
  'tvg-rec',
  'catchup-time',
  'catchup-source',
  'url-tvg',
  'x-tvg-url',
] as const;

type M3uAttributeName = (typeof NAMES)[number];
export type M3uAttributes = Partial<Record<M3uAttributeName, string>>;

/** Playlists have millions of attributes, and few names end alike. */
const NAMES_BY_LAST_LETTER: M3uAttributeName[][] = [];
for (const name of NAMES) {
  (NAMES_BY_LAST_LETTER[name.charCodeAt(name.length - 1)] ??= []).push(name);
}

/**
 * The known attributes of a line. The first that has a value counts, and whatever stands before its
 * name; a missing quote spoils no other attribute.
 */
export function readM3uAttributes(line: string): M3uAttributes {
  const attributes: M3uAttributes = {};
  for (let at = line.indexOf('="'); at !== -1; at = line.indexOf('="', at + 2)) {
    const name = nameBefore(line, at);
    if (name === undefined || attributes[name] !== undefined) continue;
    const end = line.indexOf('"', at + 2);
    if (end > at + 2) attributes[name] = line.slice(at + 2, end).trim();
  }
  return attributes;
}

function nameBefore(line: string, end: number): M3uAttributeName | undefined {
  for (const name of NAMES_BY_LAST_LETTER[line.charCodeAt(end - 1)] ?? []) {
    if (line.endsWith(name, end)) return name;
  }
  return undefined;
}
