import { StreamCandidate } from './stream_candidate.ts';

/** "👤 57", "👥 1.2k" and "Seeders: 12" tell how many people share a stream, which changes by the hour. */
const SHARERS =
  /(?:\p{Extended_Pictographic}\uFE0F?|\b(?:seed|peer)(?:er)?s?\s?:)\s*\d+(?:[.,]\d+)*k?(?![\p{L}\d.,])/giu;

/**
 * What goes on failing under other addresses: a version of a series in its source. Addons have new addresses each time,
 * and each of their servers may be gone by itself. A film of a list is nothing but its file.
 */
export function editionOf(candidate: StreamCandidate): string | undefined {
  const { mediaKind, title, url, qualityLabel, matchedTitle } = candidate;
  const { sourceId, seriesId, language, isSubtitled } = StreamCandidate.version(candidate);
  const isEpisode = mediaKind === 'episode';
  const isOfAddon = seriesId === undefined && matchedTitle === undefined;
  if (!isOfAddon && !isEpisode) return undefined;
  const name = isOfAddon ? [title, isEpisode ? url.host : nameOf(candidate)] : [matchedTitle];
  return [sourceId, seriesId, ...name, language, isSubtitled, qualityLabel].join('|');
}

/** What a source calls a stream, as long as it is the same one. */
export function nameOf({ offer, label }: Pick<StreamCandidate, 'label' | 'offer'>): string {
  return withoutSharers(offer?.file ?? label);
}

export function withoutSharers(text: string): string {
  return text.replace(SHARERS, '');
}
