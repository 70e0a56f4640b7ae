import { movieCandidatesProvider } from '../../../catalog/discovery/movie_candidates.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import { snapshotOfItem } from '../../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { playbackLauncherProvider } from '../../../player/launch/playback_launcher.tsx';
import { openTitleDetails } from '../../titles/open_title_details.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { findBestStream } from './find_best_stream.ts';

/** Plays a film; a series opens its page, where its episodes are. */
export function openHomeItemOrPlay(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
): void {
  if (title.mediaType === 'tv') openTitleDetails(providers, page, title);
  else void playBillboardItem(providers, page, title);
}

/** The page of the film tells more when there is nothing to play. */
async function playBillboardItem(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
): Promise<void> {
  const { key, provider } = title;
  await providers.read(homeResolvingItemProvider.notifier).resolve(page, key, async () => {
    const streams = movieCandidatesProvider({
      contentId: key,
      title: title.title,
      year: title.year,
    });
    const { candidate, others } = await findBestStream(providers, {
      streams,
      title: { provider, mediaType: 'movie', contentId: key },
      kind: 'billboard',
      message: 'Billboard play failed to resolve a stream',
    });
    return (launchPage) => {
      if (!candidate) {
        const event = new AnalyticsEvent('playback', 'billboard_fallback');
        providers.read(analyticsServiceProvider).trackEvent(event);
        openTitleDetails(providers, page, title);
        return;
      }
      providers.read(streamCandidatesProvider.notifier).set(others, candidate);
      return providers.read(playbackLauncherProvider.notifier).launchMoviePlayback(launchPage, {
        candidate,
        contentId: key,
        provider,
        mediaInfo: snapshotOfItem(title),
        extra: 'billboard',
      });
    };
  });
}
