import { isJsonObject } from '../platform/json/json_object.ts';

/** Which title is meant. As JSON it is written as it stands. */
export interface ContentIdentity {
  readonly provider: string;
  /** "movie", "episode", "tv" or "live". */
  readonly mediaType: string;
  readonly contentId: string;
  /** Of episodes; a whole title has neither number. */
  readonly seasonNumber?: number;
  readonly episodeNumber?: number;
}

export function storageKey(identity: ContentIdentity): string {
  const { provider, mediaType, contentId, seasonNumber, episodeNumber } = identity;
  return [provider, mediaType, contentId, seasonNumber, episodeNumber].join('|');
}

/** The title that an episode belongs to. */
export function titleOf({ provider, mediaType, contentId }: ContentIdentity): ContentIdentity {
  return { provider, mediaType, contentId };
}

/** The order in which episodes of a series are watched. */
export function compareSeasonEpisode(a: ContentIdentity, b: ContentIdentity): number {
  const bySeason = (a.seasonNumber ?? 0) - (b.seasonNumber ?? 0);
  return bySeason || (a.episodeNumber ?? 0) - (b.episodeNumber ?? 0);
}

export function contentIdentityFromJson(json: unknown): ContentIdentity | undefined {
  if (!isJsonObject(json)) return undefined;
  const { provider, mediaType, contentId, seasonNumber, episodeNumber } = json;
  if (
    typeof provider !== 'string' ||
    typeof mediaType !== 'string' ||
    typeof contentId !== 'string'
  ) {
    return undefined;
  }
  return {
    provider,
    mediaType,
    contentId,
    seasonNumber: wholeNumber(seasonNumber),
    episodeNumber: wholeNumber(episodeNumber),
  };
}

function wholeNumber(value: unknown): number | undefined {
  return typeof value === 'number' ? Math.trunc(value) : undefined;
}
