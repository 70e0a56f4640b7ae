import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { nameOf } from './distance_from_chosen.ts';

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
