/** Where the attributes of an "#EXTINF" line are kept, by the names they have there. */
const FIELDS = {
  'group-title': 'group',
  'tvg-logo': 'logo',
  'tvg-id': 'tvgId',
  'tvg-name': 'tvgName',
  'tvg-chno': 'number',
  catchup: 'catchup',
  'catchup-days': 'catchupDays',
  timeshift: 'timeshift',
  'tvg-rec': 'recordedDays',
  'catchup-time': 'catchupSeconds',
  'catchup-source': 'catchupSource',
} as const;

type Field = (typeof FIELDS)[keyof typeof FIELDS];
export type ExtinfAttributes = { [Name in Field]?: string };

const FIELDS_BY_ENDING = new Map(
  Object.entries(FIELDS).map(([name, field]) => [endingAt(name, name.length), { name, field }]),
);

/** The field of the known name that ends here, whatever stands before it. */
export function fieldNamedBefore(line: string, end: number): Field | undefined {
  const known = FIELDS_BY_ENDING.get(endingAt(line, end));
  return known && line.endsWith(known.name, end) ? known.field : undefined;
}

/** Two letters that no two of the names share, the last and the third to last, as one number. */
function endingAt(text: string, end: number): number {
  return text.charCodeAt(end - 1) * 0x1_0000 + text.charCodeAt(end - 3);
}
