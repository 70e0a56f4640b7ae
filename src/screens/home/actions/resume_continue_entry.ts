import { episodeCandidatesProvider } from '../../../catalog/discovery/episode_candidates.ts';
import { isYearWanted } from '../../../catalog/discovery/is_year_wanted.ts';
import { movieCandidatesProvider } from '../../../catalog/discovery/movie_candidates.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import { lookupTitleYear } from '../../../catalog/episodes/episode_lookup.ts';
import { yearWatched } from '../../../catalog/own_titles/kept_titles.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import { AnalyticsEvent } from '../../../core/analytics/analytics_event.ts';
import { analyticsServiceProvider } from '../../../core/analytics/analytics_service.ts';
import type { MountedPage } from '../../../platform/navigator/mounted_page.ts';
import type { AsyncProvider, Reader } from '../../../platform/providers/providers.ts';
import { playbackLauncherProvider } from '../../../player/launch/playback_launcher.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import { homeResolvingItemProvider } from '../../titles/resolving_title.ts';
import { titleLocation } from '../../titles/title_location.ts';
import type { ContinueWatchingEntry } from '../data/home_lists.ts';
import { findBestStream } from './find_best_stream.ts';

const REPORT = {
  kind: 'continue_watching',
  message: 'Continue-watching direct resume failed to resolve',
};

/** Goes on where somebody stopped; the title's page tells more when there is nothing to play. */
export async function resumeContinueEntry(
  providers: Reader,
  page: MountedPage,
  entry: ContinueWatchingEntry,
): Promise<void> {
  const { contentId, shown: mediaInfo } = entry;
  const { mediaType, provider, seasonNumber, episodeNumber } = entry.progress.identity;
  const isEpisode = mediaType === 'episode';
  const numbers =
    isEpisode && seasonNumber !== undefined && episodeNumber !== undefined
      ? { seasonNumber, episodeNumber }
      : undefined;

  const findStream = async () => {
    const { title } = mediaInfo;
    const { identity } = entry.progress;
    // Its remakes are called the same.
    const known = yearWatched(entry.progress);
    const isAsked = !known && (await isYearWanted(providers, identity, title).catch(() => true));
    const year = isAsked ? await lookupTitleYear(providers, identity) : known;
    const find = (streams: AsyncProvider<TitleStreamCandidates>) =>
      findBestStream(providers, {
        streams,
        title: { provider, mediaType, contentId },
        ...REPORT,
      });
    if (!isEpisode) return find(movieCandidatesProvider({ contentId, title, year }));
    const series = { seriesContentId: contentId, seriesTitle: title, seriesYear: year };
    return numbers && find(episodeCandidatesProvider({ ...series, ...numbers, episodeTitle: '' }));
  };

  await providers.read(homeResolvingItemProvider.notifier).resolve(page, contentId, async () => {
    const { candidate, others = [], hasFailed = false } = (await findStream()) ?? {};
    if (!candidate) trackFallback(providers, entry, hasFailed);
    return (launchPage) => {
      if (!candidate) {
        const title = { id: contentId, provider, isSeries: isEpisode };
        const place = { season: seasonNumber, episode: episodeNumber };
        void page.router.push(titleLocation({ ...title, ...place }));
        return;
      }
      providers.read(streamCandidatesProvider.notifier).set(others, candidate);
      const launcher = providers.read(playbackLauncherProvider.notifier);
      const launch = { candidate, contentId, provider, mediaInfo, extra: 'continue_watching' };
      return numbers
        ? launcher.launchEpisodePlayback(launchPage, { ...launch, ...numbers })
        : launcher.launchMoviePlayback(launchPage, launch);
    };
  });
}

function trackFallback(
  providers: Reader,
  { progress: { lastSourceId } }: ContinueWatchingEntry,
  hasFailed: boolean,
): void {
  const sources = providers.read(sourcesNotifierProvider).value ?? [];
  const isSourceThere = sources.some(({ id, isActive }) => isActive && id === lastSourceId);
  const reason = lastSourceId && !isSourceThere ? 'source_missing' : 'no_candidate';
  const event = new AnalyticsEvent(
    'playback',
    'resume_fallback',
    hasFailed ? 'resolve_failed' : reason,
  );
  providers.read(analyticsServiceProvider).trackEvent(event);
}
