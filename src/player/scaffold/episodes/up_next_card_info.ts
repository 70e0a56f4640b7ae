/*
 * Gathers label, title and image for the card of the next episode from whatever is known. An
 * episode listed in the current request comes first, then a separate next request, and with
 * neither the info is empty. Both ways share the helpers that build the label and sift the image
 * addresses.
 */
import { nextListedEpisode } from '../../../catalog/episodes/listed_episode.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { episodeNameIn } from '../../../titles/names/season_episode.ts';
import type { PlayerView } from '../player_view.ts';

/** What the card says of the next episode, as far as it is known. */
export interface UpNextCardInfo {
  /** "S1 E2" */
  readonly label?: string;
  readonly title?: string;
  readonly imageUrl?: string;
}

type KnownEpisodes = Pick<PlayerView, 'request'> &
  Partial<Pick<PlayerView, 'nextRequest' | 'nextEpisodeInfo'>>;

export function upNextCardInfo({
  request,
  nextRequest,
  nextEpisodeInfo,
}: KnownEpisodes): UpNextCardInfo {
  const entry = nextListedEpisode(request);
  if (entry) {
    const { identity, seasonNumber, episodeNumber } = entry;
    // The entry's own series counts before that of the running request, for the title as well as
    // for the backdrop.
    const series = entry.mediaInfo ?? request.mediaInfo;
    return {
      label: seasonEpisodeLabel(
        seasonNumber ?? identity?.seasonNumber,
        episodeNumber ?? identity?.episodeNumber,
      ),
      title: nextEpisodeInfo?.title?.trim() || episodeNameIn(entry.title, series?.title ?? ''),
      imageUrl: httpImageOrNone(nextEpisodeInfo?.stillUrl) ?? httpImageOrNone(series?.backdrop),
    };
  }
  return nextRequest ? infoOfRequest(nextRequest) : {};
}

function infoOfRequest(next: PlaybackRequest): UpNextCardInfo {
  const { identity, episodeTitle, episodeStillUrl, mediaInfo } = next;
  return {
    label: seasonEpisodeLabel(identity?.seasonNumber, identity?.episodeNumber),
    title: episodeTitle?.trim() || episodeNameIn(next.title, mediaInfo?.title ?? ''),
    imageUrl: httpImageOrNone(episodeStillUrl ?? mediaInfo?.backdrop),
  };
}

function seasonEpisodeLabel(season?: number, episode?: number): string | undefined {
  // Only undefined counts as unknown, so season 0 still gives "S0 E1".
  return season === undefined || episode === undefined ? undefined : `S${season} E${episode}`;
}

function httpImageOrNone(url: string | undefined): string | undefined {
  const trimmed = url?.trim();
  // A blank or non-http address becomes undefined, which lets the still give way to the backdrop
  // through ??.
  return trimmed?.startsWith('http') ? trimmed : undefined;
}
