/*
 * Builds the menu of an episode from its progress and carries out what was chosen there, answering
 * with a text for people. Choices are written through providers, but decided on the progress that
 * the caller hands in, which is not read again here; stale progress could therefore turn a toggle
 * the wrong way. 'sources' is offered in the menu but changes nothing that is stored, so the type
 * of changeWatched excludes it and the caller has to handle it.
 */
import watchedIcon from '@material-symbols/svg-400/rounded/check_circle.svg';
import seasonIcon from '@material-symbols/svg-400/rounded/checklist.svg';
import previousIcon from '@material-symbols/svg-400/rounded/done_all.svg';
import removeIcon from '@material-symbols/svg-400/rounded/remove_done.svg';
import restartIcon from '@material-symbols/svg-400/rounded/restart_alt.svg';
import sourcesIcon from '@material-symbols/svg-400/rounded/video_library.svg';
import { markSeasonWatchedProvider } from '../../../account/watching/mark_season_watched.ts';
import {
  markWatchedAndAdvanceProvider,
  type NextEpisodeHint,
} from '../../../account/watching/mark_watched_and_advance.ts';
import { hasEpisodeAired } from '../../../catalog/episodes/adjacent_episode.ts';
import { runningTimeOf, type TmdbEpisode } from '../../../catalog/tmdb/tmdb_titles.ts';
import { enumeration, type ValueOf } from '../../../core/enumeration/enumeration.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import type { OrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { MenuEntry } from '../../../orvy_design/panels/popup_menu.tsx';
import type { Reader } from '../../../platform/providers/providers.ts';
import { restartProgressProvider } from '../../../watch_state/change_progress.ts';
import type { ContentIdentity } from '../../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../../watch_state/content_snapshot.ts';
import type { ProgressLookupKey } from '../../../watch_state/playback_progress_statements.ts';
import { episodeKey, type EpisodeProgress, episodeWatchState } from '../facts/episode_facts.ts';

export const EpisodeOption = enumeration('EpisodeOption', [
  'toggleWatched',
  /** This one and those before it. */
  'previousWatched',
  'seasonWatched',
  'restart',
  'sources',
]);
export type EpisodeOption = ValueOf<typeof EpisodeOption>;

/** What can be done with an episode besides playing it. */
export function episodeOptions(
  episode: TmdbEpisode,
  progress: EpisodeProgress,
  { episodes: texts }: OrvyL10n,
): readonly MenuEntry<EpisodeOption>[] {
  const { isWatched, canRestart } = episodeWatchState(episode, progress);
  const toggle = isWatched
    ? { icon: removeIcon, text: texts.markUnwatched }
    : { icon: watchedIcon, text: texts.markWatched };
  const previous = { icon: previousIcon, text: texts.markPreviousWatched };
  const restart = { icon: restartIcon, text: texts.restart };
  // For the first episode, "this and earlier" would cover no more than the plain toggle, so it is
  // left out. The casts keep the values as literals, which MenuEntry needs.
  return [
    { value: 'toggleWatched', ...toggle },
    ...(episode.episodeNumber > 1 ? [{ value: 'previousWatched', ...previous } as const] : []),
    { value: 'seasonWatched', icon: seasonIcon, text: texts.markSeasonWatched },
    ...(canRestart ? [{ value: 'restart', ...restart } as const] : []),
    { value: 'sources', icon: sourcesIcon, text: texts.viewSources },
  ];
}

/** A season of a series, and what was watched of it. */
export interface WatchedSeason {
  /**
   * Spread into the identity of each episode, which adds the season and episode number.
   */
  readonly series: ProgressLookupKey;
  readonly snapshot: ContentSnapshot;
  /**
   * All of one season, in any order: the code below sorts or takes the maximum where order
   * matters.
   */
  readonly episodes: readonly TmdbEpisode[];
  readonly progress: EpisodeProgress;
}

/** Changes what counts as watched; the answer says so to people. */
export async function changeWatched(
  providers: Reader,
  option: Exclude<EpisodeOption, 'sources'>,
  episode: TmdbEpisode,
  { series, snapshot, episodes, progress }: WatchedSeason,
  { episodes: texts }: OrvyL10n,
): Promise<string> {
  const { seasonNumber, episodeNumber } = episode;
  const code = `S${seasonNumber} E${episodeNumber}`;
  const identityOf = (one: TmdbEpisode): ContentIdentity => {
    // A record may be kept under another season than the one the episode is listed in, and changes
    // must reach it there. Without such a record the season of the chosen episode is used,
    // whichever episode is asked about, so the list must not mix seasons.
    const season = progress.get(episodeKey(one))?.keptSeason ?? seasonNumber;
    return { ...series, seasonNumber: season, episodeNumber: one.episodeNumber };
  };
  const identity = identityOf(episode);
  const record = progress.get(episodeKey(episode));
  const now = providers.read(clockProvider)();
  const { lastSourceId, lastSourceName } = record ?? {};
  /** Known here, whether the film database answers or not; none when it isn't out yet. */
  const nextAfter = (last: number): NextEpisodeHint | undefined => {
    // Takes the nearest higher number, so gaps do no harm: after 2 in a list of 1, 2 and 4 comes
    // 4. The sort works on a copy.
    const [next] = episodes
      .filter((other) => other.episodeNumber > last)
      .toSorted((a, b) => a.episodeNumber - b.episodeNumber);
    // An episode that isn't out ends the search rather than being skipped. If 4 airs tomorrow and
    // 5 is out, nothing follows 3.
    if (!next || !hasEpisodeAired(next, now)) return undefined;
    return { identity: identityOf(next), snapshot, lastSourceId, lastSourceName };
  };
  switch (option) {
    case 'toggleWatched': {
      const marks = providers.read(markWatchedAndAdvanceProvider);
      if (record?.completed) {
        await marks.takeBack(identity);
        return texts.markedUnwatched(code);
      }
      // The length stored with the record goes before the running time from the catalogue.
      const durationMs = record?.durationMs ?? runningTimeOf(episode);
      const hint = nextAfter(episodeNumber);
      // Awaited before the text is returned, so a failed write rejects and nobody is told of a
      // success.
      await marks.call({ identity, snapshot, durationMs, lastSourceId, lastSourceName, hint });
      return texts.markedWatched(code);
    }
    case 'restart':
      await providers.read(restartProgressProvider).call(identity);
      return texts.restarted(code);
    case 'previousWatched':
    case 'seasonWatched': {
      // Infinity lets each episode number pass, which makes the whole season the same case as "up
      // to this one".
      const last = option === 'seasonWatched' ? Infinity : episodeNumber;
      const seen = episodes
        .filter((other) => other.episodeNumber <= last && hasEpisodeAired(other, now))
        .map((other) => ({ identity: identityOf(other), durationMs: runningTimeOf(other) }));
      // The one that was chosen may not be out yet.
      const lastSeen = Math.max(...seen.map((one) => one.identity.episodeNumber ?? 0));
      const count = await providers
        .read(markSeasonWatchedProvider)
        .call({ episodes: seen, snapshot, hint: nextAfter(lastSeen) });
      return texts.markedCount(count);
    }
  }
}
