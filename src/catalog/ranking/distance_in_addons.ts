import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { isSure, mayBeNotice } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { qualityRank } from './compare_candidates.ts';
import { likenessTo } from './likeness.ts';

/** Behind all that speaks as it should. */
const FARTHEST = 99;

interface KnownStream {
  readonly id: string | undefined;
  readonly version: PlayedVersion;
  /** Speaks like it, as far as both tell. */
  readonly isAlike: (candidate: StreamCandidate) => boolean;
  /** That is enough to know. */
  readonly isTold: boolean;
}

/**
 * Of streams in one language the picture counts most, then what the addon calls the group, and last how they are
 * described: that tells the same file on another day, and the same server for the next episode.
 */
export function distanceInAddons(
  candidates: readonly StreamCandidate[],
  { id, version, isAlike, isTold }: KnownStream,
): (candidate: StreamCandidate) => number {
  const { sourceId, language, quality, group, about } = version;
  const likenessOf = likenessTo(version);
  // Earlier versions kept nothing but the file, which may be there in several sizes, and misread some languages.
  const ofFile = candidates.filter(({ wasChosen }) => about === undefined && wasChosen);
  const kept =
    ofFile.length === 1 ? ofFile[0] : ofFile.find((one) => one.id === id && isAlike(one));
  return (candidate) => {
    if (candidate === kept) return 0;
    const isOfSource = candidate.sourceId === sourceId;
    const isOfGroup = isOfSource && group !== undefined && candidate.offer?.group === group;
    const speaksSo =
      ((isTold || isOfGroup) && isAlike(candidate)) || (language === '' && candidate.wasChosen);
    if (!speaksSo || !isSure(candidate) || mayBeNotice(candidate)) return FARTHEST;
    const likeness = isOfSource ? likenessOf(candidate) : 0;
    return (
      8 * stepsBetween(candidate.qualityLabel, quality) +
      (isOfGroup ? 0 : 4) +
      (candidate.wasChosen ? 0 : 2) +
      (1 - likeness) -
      // Several may be described alike.
      (candidate.wasChosen && candidate.id === id ? 0.001 : 0)
    );
  };
}

/** Who chose 720p for a slow line rather has 1080p than 4K. */
function stepsBetween(one?: string, other?: string): number {
  const [rank, wanted] = [qualityRank(one), qualityRank(other)];
  return rank && wanted ? Math.abs(rank - wanted) : Number(rank !== wanted);
}
