import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';

interface HeadlineTexts {
  readonly title: string;
  /** "S2 E5 · The Lamp": only of an episode. */
  readonly episode?: string;
}

/** What the player says that it plays. */
export function headlineTexts(request: PlaybackRequest): HeadlineTexts {
  const seriesTitle = request.mediaInfo?.title.trim() ?? '';
  const requestTitle = request.title.trim();
  const tag = episodeTag(request);
  if (!tag) return { title: seriesTitle || requestTitle };
  const isOwnTitle = requestTitle.toLowerCase() !== seriesTitle.toLowerCase();
  const otherTitle = seriesTitle && isOwnTitle ? requestTitle : '';
  const episodeTitle = request.episodeTitle?.trim() || otherTitle;
  return {
    title: seriesTitle || requestTitle,
    episode: [tag, episodeTitle].filter(Boolean).join(' · '),
  };
}

function episodeTag({ identity }: PlaybackRequest): string | undefined {
  const { mediaType, seasonNumber, episodeNumber } = identity ?? {};
  if (mediaType !== 'episode' || seasonNumber === undefined || episodeNumber === undefined) {
    return undefined;
  }
  return `S${seasonNumber} E${episodeNumber}`;
}
