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

type AttributeName = (typeof NAMES)[number];

const NAMES_BY_ENDING = new Map(NAMES.map((name) => [endingAt(name, name.length), name]));

/**
 * The attributes of an "#EXTINF" line. A field for each, since playlists have millions of them and
 * maps take several times as long.
 */
export class ExtinfAttributes {
  group?: string;
  logo?: string;
  tvgId?: string;
  tvgName?: string;
  number?: string;
  catchup?: string;
  catchupDays?: string;
  timeshift?: string;
  recordedDays?: string;
  catchupSeconds?: string;
  catchupSource?: string;

  /** Of values with the same name the first counts. */
  add(name: AttributeName, value: string): void {
    switch (name) {
      case 'group-title':
        this.group ??= value;
        break;
      case 'tvg-logo':
        this.logo ??= value;
        break;
      case 'tvg-id':
        this.tvgId ??= value;
        break;
      case 'tvg-name':
        this.tvgName ??= value;
        break;
      case 'tvg-chno':
        this.number ??= value;
        break;
      case 'catchup':
        this.catchup ??= value;
        break;
      case 'catchup-days':
        this.catchupDays ??= value;
        break;
      case 'timeshift':
        this.timeshift ??= value;
        break;
      case 'tvg-rec':
        this.recordedDays ??= value;
        break;
      case 'catchup-time':
        this.catchupSeconds ??= value;
        break;
      case 'catchup-source':
        this.catchupSource ??= value;
        break;
    }
  }
}

/** The known name that ends here, whatever stands before it. */
export function attributeNameBefore(line: string, end: number): AttributeName | undefined {
  const name = NAMES_BY_ENDING.get(endingAt(line, end));
  return name !== undefined && line.endsWith(name, end) ? name : undefined;
}

/** Two letters that no two of the names share, the last and the third to last, as one number. */
function endingAt(text: string, end: number): number {
  return text.charCodeAt(end - 1) * 0x1_0000 + text.charCodeAt(end - 3);
}
