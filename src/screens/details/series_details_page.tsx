/*
 * Builds the page of a series around one play target: the episode to start or resume. The page
 * loads the details in a frame, and Series then reads the watch records, picks the target from
 * them, and looks up the target's streams for the play button. The selected season follows
 * separately and decides which episodes are listed. The play button, the target's source sheet and
 * the sheet of a single episode end in the same play function, which launches the player with the
 * season that the progress is kept under.
 */
import tvIcon from '@material-symbols/svg-400/rounded/tv-fill.svg';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import {
  episodeCandidatesProvider,
  type EpisodeCandidatesKey,
} from '../../catalog/discovery/episode_candidates.ts';
import type { TitleStreamCandidates } from '../../catalog/discovery/title_stream_candidates.ts';
import type { EpisodePosition } from '../../catalog/episodes/adjacent_episode.ts';
import {
  shownEpisodesProvider,
  shownSeriesProvider,
} from '../../catalog/own_titles/shown_title.ts';
import { watchedEpisodesProvider } from '../../catalog/own_titles/watched_episodes.ts';
import { lastChosenStreamProvider } from '../../catalog/ranking/chosen_stream.ts';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import {
  seasonEpisodesProvider,
  seriesDetailsProvider,
  titleLogoProvider,
} from '../../catalog/tmdb/tmdb_providers.ts';
import type {
  TmdbEpisode,
  TmdbListItem,
  TmdbSeriesDetails,
} from '../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { AsyncValue, provider as providerOf } from '../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { playbackLauncherProvider } from '../../player/launch/playback_launcher.tsx';
import { useIsLaunching, useLaunchPage } from '../../player/launch/use_launch_page.ts';
import type { DetailsRouteHint } from '../titles/details_route_hint.ts';
import { pickSeriesPlayTarget } from './data/play_target.ts';
import { useSelectedSeason } from './data/use_selected_season.ts';
import { DetailsPageFrame } from './details_page_frame.tsx';
import { DetailsView } from './details_view.tsx';
import { EpisodeSheetHeader } from './episodes/episode_sheet_header.tsx';
import { SeriesEpisodes } from './episodes/series_episodes.tsx';
import { useEpisodeOptions } from './episodes/use_episode_options.ts';
import { episodeKey, progressByEpisode } from './facts/episode_facts.ts';
import { detailsMetaLine, releaseYearOf, seasonCountOf, seriesFacts } from './facts/title_facts.ts';
import { DetailsPlayButton } from './play/details_play_button.tsx';
import { isOwnChoice } from './sources/choose_candidate.ts';
import { useShowSources } from './sources/use_show_sources.ts';
import { useTitleActions } from './use_title_actions.ts';

interface SeriesDetailsPageProps {
  readonly id: string;
  readonly provider: string;
  readonly hint: DetailsRouteHint | undefined;
  /** The season to open with. */
  readonly season?: number | undefined;
}

/** A series: what it is, its episodes, and how far one is. */
export function SeriesDetailsPage({ id, provider, hint, season }: SeriesDetailsPageProps) {
  const texts = useTexts();
  const series = { id, idProvider: provider };
  // Passed on as it is, loading or failed; the frame gets the hint and the failure texts for those
  // states.
  const shown = useProvider(shownSeriesProvider(series));
  return (
    <DetailsPageFrame
      shown={shown}
      hint={hint}
      known={seriesDetailsProvider(series)}
      headlineOf={(details) => ({
        title: details.name,
        metaLine: detailsMetaLine({
          date: details.firstAirDate,
          seasonCount: seasonCountOf(details, texts),
          genres: details.genres,
        }),
      })}
      failure={{
        title: texts.details.seriesUnavailable,
        icon: tvIcon,
        retryKey: 'series:retry-details',
      }}
    >
      {(details) => <Series id={id} provider={provider} details={details} firstSeason={season} />}
    </DetailsPageFrame>
  );
}

interface SeriesProps {
  readonly id: string;
  readonly provider: string;
  readonly details: TmdbSeriesDetails;
  readonly firstSeason: number | undefined;
}

/** While it isn't known yet where people are in a series. */
const nothingFoundYet = providerOf(() => AsyncValue.loading<TitleStreamCandidates>(never()));
/**
 * The counterpart for episodes while no season is selected. Both are created once, outside the
 * component, because a provider made during rendering would be a new one each time.
 */
const noEpisodesYet = providerOf(() => AsyncValue.loading<readonly TmdbEpisode[]>(never()));

function Series({ id, provider, details, firstSeason }: SeriesProps) {
  const texts = useTexts();
  const providers = useProviders();
  const launchPage = useLaunchPage();
  // Tied to this page's launchPage, the same one that play hands to the launcher.
  const isStarting = useIsLaunching(launchPage);
  const showSources = useShowSources();
  const series = { id, idProvider: provider };
  const item = itemOf(id, provider, details);
  const snapshot = snapshotOfItem(item);

  // The media type is "episode" here and "tv" in itemOf: progress is kept for episodes, while
  // lists hold the series. The same key finds the stream chosen last.
  const progressKey = { provider, mediaType: 'episode', contentId: id };
  const watched = useProvider(watchedEpisodesProvider(progressKey));
  const records = watched.value ?? [];
  const progress = progressByEpisode(records);
  // A failed read counts as known, with no records, so that the page still gets a target instead
  // of loading for good.
  const isProgressKnown = watched.hasValue || watched.hasError;
  // Undefined until the records have settled. Picking earlier would offer an episode as if nothing
  // had been watched, and start a search for its streams.
  const target = isProgressKnown ? pickSeriesPlayTarget(details, records) : undefined;
  const [selected, select] = useSelectedSeason(
    details.seasons,
    firstSeason ?? target?.seasonNumber,
  );
  // Hooks can't be skipped, so without a season this reads a provider that stays loading.
  const episodes = useProvider(
    selected === undefined
      ? noEpisodesYet
      : shownEpisodesProvider({ ...series, seasonNumber: selected }),
  );

  // Names the stream search of one episode. The title is part of the key, so the play button, the
  // target's sheet and lookAgain all pass the target without one; otherwise lookAgain would
  // invalidate another search than the one on screen.
  const candidatesOf = (position: EpisodePosition, episodeTitle = '') => {
    const { seasonNumber, episodeNumber } = position;
    const key: EpisodeCandidatesKey = {
      seriesContentId: id,
      seriesTitle: details.name,
      seriesYear: item.year,
      seasonNumber,
      episodeNumber,
      episodeTitle,
    };
    return episodeCandidatesProvider(key);
  };
  // Starts the search for the target as soon as the page knows it, before anyone presses play.
  const found = useProvider(target ? candidatesOf(target) : nothingFoundYet);
  // The provider and not its value: the play button gets what it holds, while the sheets take the
  // provider itself and isOwnChoice reads it when a stream is picked.
  const chosen = lastChosenStreamProvider(progressKey);
  // Launches an episode from this page. The play button leaves isChosen false, as it starts what
  // was recommended; the sheets set it by isOwnChoice.
  const play = (position: EpisodePosition, candidate: StreamCandidate, isChosen = false) => {
    const { seasonNumber, episodeNumber } = position;
    // An entry with keptSeason replaces the listed season, so that playback goes on with the
    // existing progress. S2E5 with keptSeason 1 is launched as season 1, episode 5; without such
    // an entry it stays season 2.
    return providers.read(playbackLauncherProvider.notifier).launchEpisodePlayback(launchPage, {
      candidate,
      contentId: id,
      provider,
      mediaInfo: snapshot,
      seasonNumber: progress.get(episodeKey(position))?.keptSeason ?? seasonNumber,
      episodeNumber,
      isChosen,
    });
  };
  const artUrl = details.backdropUrl ?? details.posterUrl;
  const showTargetSources = () => {
    // Until the target is known there is no episode whose sources could be shown.
    if (!target) return;
    const streams = { candidates: candidatesOf(target), chosen };
    showSources({
      ...streams,
      title: details.name,
      metaLine: `S${target.seasonNumber} · E${target.episodeNumber}`,
      artUrl,
      // The choice is judged at the moment of the tap, against the streams found by then, and not
      // when the sheet opened.
      onSelect: (candidate) => play(target, candidate, isOwnChoice(providers, streams, candidate)),
    });
  };
  // Works for any listed episode, not just the target, and passes its name along to the search.
  const openEpisode = (episode: TmdbEpisode) => {
    const { seasonNumber, episodeNumber, name, stillUrl } = episode;
    const streams = { candidates: candidatesOf(episode, name), chosen };
    // A blank name is filtered out with its separator: "S2E5 · Pilot" becomes just "S2E5". Without
    // a still image the sheet falls back to the art of the series.
    showSources({
      ...streams,
      title: details.name,
      metaLine: [`S${seasonNumber}E${episodeNumber}`, name.trim()].filter(Boolean).join(' · '),
      artUrl: stillUrl ?? artUrl,
      onSelect: (candidate) => play(episode, candidate, isOwnChoice(providers, streams, candidate)),
      phoneHeader: <EpisodeSheetHeader episode={episode} />,
    });
  };
  // Gets openEpisode as well, so the options of an episode can lead to the same sheet as the
  // episode itself.
  const options = useEpisodeOptions(
    { series: progressKey, snapshot, episodes: episodes.value ?? [], progress },
    openEpisode,
  );
  // Takes lists of items and keys; a series contributes one of each, whose key covers the progress
  // of its episodes.
  const actions = useTitleActions({
    items: [item],
    progressKeys: [progressKey],
    hasProgress: records.length > 0,
  });
  const logo = useProvider(titleLogoProvider(series));
  return (
    <DetailsView
      model={{
        contentId: id,
        title: details.name,
        details,
        facts: seriesFacts(details, texts),
        logo: { url: logo.value, isPending: logo.isLoading },
        playButton: (
          <DetailsPlayButton
            found={found}
            chosen={useProvider(chosen)}
            onPlay={(candidate) => target && void play(target, candidate)}
            isStarting={isStarting}
            resumed={target?.kind === 'resume' ? progress.get(episodeKey(target)) : undefined}
            episodeCode={target && `S${target.seasonNumber}E${target.episodeNumber}`}
            title={details.name}
            lookAgain={() => target && providers.invalidate(candidatesOf(target))}
            onShowSources={showTargetSources}
          />
        ),
        actions: { ...actions, showSources: showTargetSources, watchAgain: undefined },
      }}
      episodes={
        <SeriesEpisodes
          seriesName={details.name}
          artUrl={artUrl}
          season={{
            seasons: details.seasons,
            selected,
            select,
            episodes,
            retry: () => {
              // Zero stands in while no season is selected; then the list reads noEpisodesYet.
              const seasonNumber = selected ?? 0;
              providers.invalidate(seasonEpisodesProvider({ ...series, seasonNumber }));
            },
            progress,
            target,
            options,
            openEpisode,
          }}
        />
      }
    />
  );
}

/** As lists have it, for favourites and what was watched. */
function itemOf(id: string, provider: string, details: TmdbSeriesDetails): TmdbListItem {
  // The fields are copied by hand because the details and the lists name them differently: name
  // becomes title, and the first air date is reduced to a year, which the stream search uses too.
  const { name, overview, posterUrl, backdropUrl, rating, genreIds } = details;
  return {
    key: id,
    provider,
    mediaType: 'tv',
    title: name,
    overview,
    posterUrl,
    backdropUrl,
    rating,
    year: releaseYearOf(details.firstAirDate),
    genreIds,
  };
}

function never(): Promise<never> {
  // The resolver is ignored, so the promise neither resolves nor rejects. As a Promise of never it
  // fits a loading value of any type.
  return new Promise(() => undefined);
}
