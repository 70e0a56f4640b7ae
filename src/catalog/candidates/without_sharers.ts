/** "👤 57", "👥 1.2k", "Seeders: 12" and "SE: 12" */
const SHARERS =
  /(?:\p{Extended_Pictographic}\uFE0F?|\b(?:[SsPp]ee[dr](?:er)?s?|SE)\s?:)\s*\d+(?:[.,]\d+)*[Kk]?(?![\p{L}\d.,])/gu;

/** Addons tell how many people share a stream, which changes by the hour. */
export function withoutSharers(text: string): string {
  return text.replace(SHARERS, '');
}
