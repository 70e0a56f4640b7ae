import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { isSure } from '../candidates/match_rank.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { qualityRank } from './compare_candidates.ts';
import { likenessTo } from './likeness.ts';

/** Behind all that speaks as it should. */
const FARTHEST = 99;

/**
 * Of streams in one language the picture counts most, then what the addon calls the group, and last how they are
 * described: that tells the same file on another day, and the same server for the next episode.
 */
export function distanceInAddons(
  candidates: readonly StreamCandidate[],
  version: PlayedVersion,
  id: string | undefined,
  isAlike: (candidate: StreamCandidate) => boolean,
): (candidate: StreamCandidate) => number {
  const { sourceId, language, quality, group, about } = version;
  const likenessOf = likenessTo(version);
  // Earlier versions kept nothing but the file, which may be there in several sizes, and misread some languages.
  const ofFile = candidates.filter(
    (one) => about === undefined && one.wasChosen && StreamCandidate.version(one).about,
  );
  const kept =
    ofFile.length === 1 ? ofFile[0] : ofFile.find((one) => one.id === id && isAlike(one));
  return (candidate) => {
    if (candidate === kept) return 0;
    const own = StreamCandidate.version(candidate);
    const isOfGroup = group !== undefined && own.group === group && own.sourceId === sourceId;
    // Of what tells no language others may be in any.
    const isKnown = language !== '' || isOfGroup;
    const speaksSo = isKnown ? isAlike(candidate) : candidate.wasChosen;
    if (!speaksSo || !isSure(candidate)) return FARTHEST;
    // Who chose 720p for a slow line rather has 1080p than 4K.
    const steps = Math.abs(qualityRank(own.quality) - qualityRank(quality));
    return 4 * steps + (isOfGroup ? 0 : 2) + 1 - likenessOf(own);
  };
}
