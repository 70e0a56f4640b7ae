import type { TmdbEpisode, TmdbSeason } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { AsyncValue } from '../../../platform/providers/providers.ts';
import type { SeasonEpisodeRef } from '../data/play_target.ts';
import type { EpisodeProgress } from '../facts/episode_facts.ts';
import type { EpisodeOptions } from './use_episode_options.ts';

/** The episodes of one season, as every surface lists them. */
export interface SeasonModel {
  readonly seasons: readonly TmdbSeason[];
  /** None until it is known where to go on. */
  readonly selected: number | undefined;
  readonly select: (seasonNumber: number) => void;
  readonly episodes: AsyncValue<readonly TmdbEpisode[]>;
  readonly retry: () => void;
  readonly progress: EpisodeProgress;
  readonly target: SeasonEpisodeRef | undefined;
  readonly options: EpisodeOptions;
  /** Lets people choose a stream of an episode. */
  readonly openEpisode: (episode: TmdbEpisode) => void;
}
