/*
 * Works out a title and, for an episode, its tag and name from one request. The tag decides the
 * shape of the result: without one, only the title comes back.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { episodeNameIn } from '../../titles/names/season_episode.ts';

interface HeadlineTexts {
  readonly title: string;
  /** "S2 E5": only of an episode. */
  readonly episodeTag?: string;
  readonly episodeTitle?: string;
}

/** What the player says that it plays. */
export function headlineTexts(request: PlaybackRequest): HeadlineTexts {
  const seriesTitle = request.mediaInfo?.title.trim() ?? '';
  const requestTitle = request.title.trim();
  const episodeTag = tagOf(request);
  if (!episodeTag) return { title: seriesTitle || requestTitle };
  // An empty series title skips the search for a name, and the || below turns that '' into
  // undefined.
  const writtenName = seriesTitle && episodeNameIn(requestTitle, seriesTitle);
  const episodeTitle = request.episodeTitle?.trim() || writtenName || undefined;
  return { title: seriesTitle || requestTitle, episodeTag, episodeTitle };
}

function tagOf({ identity }: PlaybackRequest): string | undefined {
  const { mediaType, seasonNumber, episodeNumber } = identity ?? {};
  // Compared with undefined and not by truthiness, so season 0 still gets a tag, such as "S0 E1".
  if (mediaType !== 'episode' || seasonNumber === undefined || episodeNumber === undefined) {
    return undefined;
  }
  return `S${seasonNumber} E${episodeNumber}`;
}
