/*
 * Gathers the functions through which a player asks about episodes, and binds them to the app's
 * providers. The player hands in a request or an identity and needs to know nothing of
 * repositories or catalogues. Two lookups are written out here: where to resume a title, and what
 * the up-next card tells about an episode.
 */
import { streamRenewal } from '../../catalog/discovery/renew_stream.ts';
import { findEpisode } from '../../catalog/episodes/episode_lookup.ts';
import type { UpNextEpisodeInfo } from '../../catalog/episodes/listed_episode.ts';
import { playNextEpisode, playPreviousEpisode } from '../../catalog/episodes/resolve_episode.ts';
import { runningTimeOf } from '../../catalog/tmdb/tmdb_titles.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { showEpisodePicker } from '../pickers/episode_picker.tsx';
import type { EpisodeAnswers } from '../scaffold/player_inputs.ts';

/** What a player asks about the episodes around the one it plays. */
export function episodeAnswers(providers: Reader, layers: Layers): EpisodeAnswers {
  return {
    renewStream: streamRenewal(providers),
    // This one alone needs the layers, as it opens something over the player.
    onEpisodePicker: (request) => showEpisodePicker(layers, request),
    onNextEpisode: (request) => playNextEpisode(providers, request),
    onPreviousEpisode: (request) => playPreviousEpisode(providers, request),
    onResumeLookup: (identity) => lookupResumePosition(providers, identity),
    onUpNextInfo: (identity) => upNextEpisodeInfo(providers, identity),
  };
}

/** Where a title was left; what was seen to its end begins anew. */
export async function lookupResumePosition(
  providers: Reader,
  identity: ContentIdentity,
): Promise<number | undefined> {
  // A completed title gives undefined just as an unknown one does, so the caller sees no
  // difference between them. An unfinished one saved at 754000 ms gives 754000.
  const saved = await providers.read(playbackProgressRepositoryProvider).findByIdentity(identity);
  return saved?.completed ? undefined : saved?.positionMs;
}

/**
 * Looks the episode up by its identity and narrows it to what the card needs, with its name passed
 * on as the title. An episode that is not found gives undefined instead of empty details.
 */
export async function upNextEpisodeInfo(
  providers: Reader,
  identity: ContentIdentity,
): Promise<UpNextEpisodeInfo | undefined> {
  const episode = await findEpisode(providers, identity);
  if (!episode) return undefined;
  const { name: title, stillUrl } = episode;
  return { title, stillUrl, runningTime: runningTimeOf(episode) };
}
