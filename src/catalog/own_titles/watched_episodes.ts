import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { presentSeasonProvider } from './present_season.ts';

export interface WatchedEpisode extends PlaybackProgressRecord {
  /** That of the record, if earlier versions knew the episode in another season. */
  readonly keptSeason?: number;
}

/** What was watched of a series, in the seasons that its episodes are of now. */
export const watchedEpisodesProvider = family((series: ProgressLookupKey) =>
  asyncProvider<readonly WatchedEpisode[]>(
    async (ref) => {
      const watched = await ref.watch(titleProgressEntriesProvider(series).future);
      const seasonNumber = await ref.watch(presentSeasonProvider(series.contentId).future);
      if (seasonNumber === undefined) return watched;
      // An episode may be kept in both seasons: it is where it was seen last.
      const oldestFirst = watched.toSorted((a, b) => Number(a.updatedAt) - Number(b.updatedAt));
      const latest = new Map(
        oldestFirst.map((record) => [
          record.identity.episodeNumber,
          {
            ...record,
            identity: { ...record.identity, seasonNumber },
            keptSeason: record.identity.seasonNumber,
          },
        ]),
      );
      return [...latest.values()];
    },
    { auto: true },
  ),
);
