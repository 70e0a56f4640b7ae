/** What a source speaks. A text that is none of these is kept as it is: such a source can't be read. */
export type SourceKind = string;

export const SourceKind = {
  xtream: 'xtream',
  m3u: 'm3u',
  stremio: 'stremio',
} as const;

/** Whether all that such a source has is read into the catalogues. An addon is asked for each title. */
export function isIndexedKind(kind: SourceKind): boolean {
  return kind === SourceKind.xtream || kind === SourceKind.m3u;
}
