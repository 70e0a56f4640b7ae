import { StreamCandidate } from './stream_candidate.ts';

/**
 * What goes on failing under other addresses: a version of a series in its source. Addons have new addresses each time,
 * and each of their servers may be gone by itself. A film of a list is nothing but its file.
 */
export function editionOf(candidate: StreamCandidate): string | undefined {
  const { mediaKind, title, url, qualityLabel, matchedTitle, label, origin } = candidate;
  const { sourceId, seriesId, language, isSubtitled } = StreamCandidate.version(candidate);
  const isEpisode = mediaKind === 'episode';
  const isOfAddon = seriesId === undefined && matchedTitle === undefined;
  if (!isOfAddon && !isEpisode) return undefined;
  const name = isOfAddon
    ? [title, isEpisode ? url.host : (origin?.file ?? origin?.name ?? label)]
    : [matchedTitle];
  return [sourceId, seriesId, ...name, language, isSubtitled, qualityLabel].join('|');
}
