import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import type { StremioMetaClient } from './stremio_meta_client.ts';
import type { StremioVideo } from './stremio_video.ts';

const DAY_MS = 24 * 60 * 60 * 1000;
const DATE_LENGTH = 'yyyy-mm-dd'.length;
/** Episodes further away say little about where this one is. */
const FARTHEST_VOTE = 6;

/** An episode that addons are to be asked for, numbered as everywhere else in the app. */
export interface StremioEpisodeQuery {
  readonly seriesTitle: string;
  readonly season: number;
  readonly episode: number;
  /** The series' IMDb id. */
  readonly externalId?: string;
  /** All episodes of that season. */
  readonly episodeFacts: readonly StremioEpisodeFact[];
}

export interface StremioEpisodeFact {
  readonly episodeNumber: number;
  /** Counted from 1 across all seasons. */
  readonly absoluteNumber: number;
  /** The calendar day as written: year, month, day. */
  readonly airDate?: string;
}

export interface EpisodeNumbers {
  readonly season: number;
  readonly episode: number;
}

/**
 * The numbers under which addons know an episode. They follow the public catalogue, which may split a
 * series into other seasons: both lists are laid side by side by the days on which episodes aired.
 */
export async function mapStremioEpisode(
  client: Pick<StremioMetaClient, 'videosFor'>,
  seriesId: string,
  { season, episode, episodeFacts }: StremioEpisodeQuery,
  userAgent: string,
): Promise<EpisodeNumbers> {
  const unchanged = { season, episode };
  if (episodeFacts.length === 0) return unchanged;
  const listed = numbered((await client.videosFor(seriesId, userAgent)) ?? []);
  const target = episodeFacts.find(({ episodeNumber }) => episodeNumber === episode);
  if (listed.length === 0 || !target) return unchanged;

  const position = target.absoluteNumber - 1;
  const offset = offsetByAirDates(listed, episodeFacts, target);
  const aired = offset === undefined ? undefined : listed[position + offset];
  if (aired) return numbersOf(aired);

  const isListed = listed.some((video) => video.season === season && video.episode === episode);
  const countsOn = season >= 2 && target.absoluteNumber === episode;
  const counted = !isListed || countsOn ? listed[position] : undefined;
  return counted ? numbersOf(counted) : unchanged;
}

type NumberedVideo = StremioVideo & EpisodeNumbers;

/** Each episode once and in order, without specials. */
function numbered(videos: readonly StremioVideo[]): readonly NumberedVideo[] {
  const first = new Map<string, NumberedVideo>();
  for (const video of videos) {
    const { season = 0, episode = 0 } = video;
    const key = `${season}:${episode}`;
    if (season >= 1 && episode >= 1 && !first.has(key))
      first.set(key, { ...video, season, episode });
  }
  return [...first.values()].toSorted((a, b) => a.season - b.season || a.episode - b.episode);
}

function numbersOf({ season, episode }: EpisodeNumbers): EpisodeNumbers {
  return { season, episode };
}

/** How far the catalogue's places are from ours: the episodes around the target vote by their dates. */
function offsetByAirDates(
  listed: readonly NumberedVideo[],
  facts: readonly StremioEpisodeFact[],
  target: StremioEpisodeFact,
): number | undefined {
  const positions = positionsByDay(listed);
  const votes = new Map<number, number>();
  for (const { absoluteNumber, airDate } of facts) {
    const distance = Math.abs(absoluteNumber - target.absoluteNumber);
    const position = distance <= FARTHEST_VOTE ? positionOf(airDate, positions) : undefined;
    if (position === undefined) continue;
    const offset = position - (absoluteNumber - 1);
    votes.set(offset, (votes.get(offset) ?? 0) + 1 / (distance + 1));
  }
  // Equal ones keep the order in which they were first voted for.
  const [best] = [...votes].toSorted(
    ([offset, weight], [otherOffset, otherWeight]) =>
      otherWeight - weight || Math.abs(offset) - Math.abs(otherOffset),
  );
  return best?.[0];
}

type PositionsByDay = ReadonlyMap<number, readonly number[]>;

function positionsByDay(listed: readonly NumberedVideo[]): PositionsByDay {
  const positions = new Map<number, number[]>();
  for (const [position, { releasedMs }] of listed.entries()) {
    if (releasedMs === undefined) continue;
    const day = dayNumber(releasedMs);
    positions.set(day, [...(positions.get(day) ?? []), position]);
  }
  return positions;
}

/** None where the date doesn't single out one episode. */
function positionOf(airDate = '', positions: PositionsByDay): number | undefined {
  const date = parseIsoTime(airDate.slice(0, DATE_LENGTH));
  if (!date) return undefined;
  const day = dayNumber(date.getTime());
  // An evening here can be the next day elsewhere.
  const found =
    positions.get(day) ?? [day - 1, day + 1].flatMap((near) => positions.get(near) ?? []);
  return found.length === 1 ? found[0] : undefined;
}

/** Days are counted in UTC, whatever the zone of this device. */
function dayNumber(timeMs: number): number {
  return Math.floor(timeMs / DAY_MS);
}
