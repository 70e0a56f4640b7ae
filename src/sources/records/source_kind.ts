/** What a source speaks. A text that is none of these is kept as it is: such a source can't be read. */
export type SourceKind = string;

export const SourceKind = {
  xtream: 'xtream',
  m3u: 'm3u',
  stremio: 'stremio',
} as const;
