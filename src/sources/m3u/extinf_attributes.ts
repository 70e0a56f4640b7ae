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
] as const;

export type ExtinfAttributeName = (typeof NAMES)[number];

const NAMES_BY_ENDING = new Map(NAMES.map((name) => [endingAt(name, name.length), name]));

/** The known name that ends here, whatever stands before it. */
export function attributeNameBefore(line: string, end: number): ExtinfAttributeName | undefined {
  const name = NAMES_BY_ENDING.get(endingAt(line, end));
  return name !== undefined && line.endsWith(name, end) ? name : undefined;
}

/** Two letters that no two of the names share, the last and the third to last, as one number. */
function endingAt(text: string, end: number): number {
  return text.charCodeAt(end - 1) * 0x1_0000 + text.charCodeAt(end - 3);
}
