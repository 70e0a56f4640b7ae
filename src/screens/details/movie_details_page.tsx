/*
 * Shows a film and connects its buttons to playback, favorites and progress. `MovieDetailsPage`
 * hands the frame what is known of the film, and `Movie` is drawn with the details once the frame
 * has them. `Movie` then looks for streams and, through them, for records that were kept under a
 * source's identity; from these and the film's own it works out where to resume, what was seen and
 * which records the actions touch. The play button and the list of sources both start playback
 * through `play`.
 */
import movieIcon from '@material-symbols/svg-400/rounded/movie-fill.svg';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import {
  type MovieStreamsQuery,
  movieCandidatesProvider,
} from '../../catalog/discovery/movie_candidates.ts';
import { shownMovieProvider } from '../../catalog/own_titles/shown_title.ts';
import { lastChosenStreamProvider } from '../../catalog/ranking/chosen_stream.ts';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import { titleDetailsProvider, titleLogoProvider } from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem, TmdbMovieDetails } from '../../catalog/tmdb/tmdb_titles.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { playbackLauncherProvider } from '../../player/launch/playback_launcher.tsx';
import { useIsLaunching, useLaunchPage } from '../../player/launch/use_launch_page.ts';
import { restartProgressProvider } from '../../watch_state/change_progress.ts';
import { titleOf } from '../../watch_state/content_identity.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import type { DetailsRouteHint } from '../titles/details_route_hint.ts';
import { DetailsPageFrame } from './details_page_frame.tsx';
import { DetailsView } from './details_view.tsx';
import { detailsMetaLine, movieFacts, releaseYearOf, watchPageMeta } from './facts/title_facts.ts';
import { DetailsPlayButton } from './play/details_play_button.tsx';
import { isOwnChoice } from './sources/choose_candidate.ts';
import { useShowSources } from './sources/use_show_sources.ts';
import { useKeptWithSource } from './use_kept_with_source.ts';
import { useTitleActions } from './use_title_actions.ts';

interface MovieDetailsPageProps {
  readonly id: string;
  readonly provider: string;
  readonly hint: DetailsRouteHint | undefined;
}

/** A film: what it is, who plays in it, and how to watch it. */
export function MovieDetailsPage({ id, provider, hint }: MovieDetailsPageProps) {
  const { details: texts } = useTexts();
  const movie = { id, idProvider: provider };
  const shown = useProvider(shownMovieProvider(movie));
  return (
    <DetailsPageFrame
      shown={shown}
      hint={hint}
      known={titleDetailsProvider(movie)}
      headlineOf={({ title, releaseDate, runtimeMinutes, genres }) => ({
        title,
        metaLine: detailsMetaLine({ date: releaseDate, runtimeMinutes, genres }),
      })}
      failure={{
        title: texts.movieUnavailable,
        icon: movieIcon,
        retryKey: 'movie:retry-details',
      }}
    >
      {(details) => <Movie id={id} provider={provider} details={details} />}
    </DetailsPageFrame>
  );
}

interface MovieProps {
  readonly id: string;
  readonly provider: string;
  readonly details: TmdbMovieDetails;
}

function Movie(props: MovieProps) {
  const { id, provider, details } = props;
  const texts = useTexts();
  const providers = useProviders();
  const launchPage = useLaunchPage();
  const isStarting = useIsLaunching(launchPage);
  const showSources = useShowSources();
  // One item serves the favorites, the search year, the lookup of kept records and the snapshot
  // that playback keeps, so they all describe the film alike.
  const item = itemOf(props);
  const ownKey = { provider, mediaType: 'movie', contentId: id };
  const { value: own } = useProvider(titleProgressEntriesProvider(ownKey));

  const query: MovieStreamsQuery = { contentId: id, title: details.title, year: item.year };
  const candidates = movieCandidatesProvider(query);
  const found = useProvider(candidates);
  // Depends on the streams found, so both lists can still grow while sources are being searched.
  const { places, starred } = useKeptWithSource(item, found.value);
  // The film's own progress wins. While it is loading `own` is `undefined`, not empty, so an older
  // place from a source does not flash up first. With `own` empty and a place at 60_000, playback
  // is offered from 60_000.
  const placeElsewhere = own?.length === 0 ? places[0] : undefined;
  // Either the single place from elsewhere or the film's own records, never a mix; what is
  // resumed, seen or cleared follows from this list.
  const records = placeElsewhere ? [placeElsewhere] : (own ?? []);
  const seen = records.find(({ completed }) => completed);
  // The last chosen stream is looked up under the title whose progress is shown, which may be the
  // source's.
  const progressKey = placeElsewhere ? titleOf(placeElsewhere.identity) : ownKey;
  // Favorites act on the records that are starred, wherever they were kept, and on the film itself
  // when none is. Progress is cleared under each place and the film's own key, even if just one of
  // them is shown.
  const actions = useTitleActions({
    items: starred.length > 0 ? starred : [item],
    // The film's own goes last, or an older place would show meanwhile.
    progressKeys: [...places.map(({ identity }) => titleOf(identity)), ownKey],
    hasProgress: records.length > 0,
  });
  const chosen = lastChosenStreamProvider(progressKey);
  const logo = useProvider(titleLogoProvider({ id, idProvider: provider }));
  // `isChosen` stays false for the play button, which picks by itself; the list of sources passes
  // what `isOwnChoice` finds. The content id is the film's even when the place comes from a
  // source, so `placeElsewhere` has to carry that position along.
  const play = (candidate: StreamCandidate, isChosen = false) =>
    providers.read(playbackLauncherProvider.notifier).launchMoviePlayback(launchPage, {
      candidate,
      contentId: id,
      provider,
      mediaInfo: snapshotOfItem(item),
      placeElsewhere: placeElsewhere?.positionMs,
      isChosen,
    });
  const restart = () => {
    // The page offers this only with a completed record; the check also narrows the type for the
    // call.
    if (!seen) return;
    // Restarts the record that was seen under its own identity, which can be that of a source
    // rather than the film's.
    const restarting = providers.read(restartProgressProvider).call(seen.identity);
    reportFailureUnawaited(restarting, 'restart_progress');
  };
  // Shared by the list of sources and `isOwnChoice`, so a pick is judged against the same
  // candidates that were on show.
  const streams = { candidates, chosen };
  const show = () =>
    showSources({
      ...streams,
      title: details.title,
      metaLine: watchPageMeta(details),
      artUrl: details.backdropUrl ?? details.posterUrl,
      // Whether a pick counts as the user's own is worked out when it is made, with the providers
      // as they are then.
      onSelect: (candidate) => play(candidate, isOwnChoice(providers, streams, candidate)),
    });
  return (
    <DetailsView
      model={{
        contentId: id,
        title: details.title,
        details,
        facts: movieFacts(details, texts),
        logo: { url: logo.value, isPending: logo.isLoading },
        playButton: (
          <DetailsPlayButton
            found={found}
            chosen={useProvider(chosen)}
            onPlay={(candidate) => void play(candidate)}
            isStarting={isStarting}
            resumed={records.find(({ completed, positionMs }) => !completed && positionMs > 0)}
            title={details.title}
            lookAgain={() => providers.invalidate(candidates)}
            onShowSources={show}
          />
        ),
        actions: { ...actions, showSources: show, watchAgain: seen && restart },
      }}
    />
  );
}

/** As lists have it, for favourites and what was watched. */
function itemOf({ id, provider, details }: MovieProps): TmdbListItem {
  // The id from the route becomes the key, as the details carry none. The year is `undefined` when
  // the release date does not begin with four digits, and the stream search then goes without it.
  const { title, overview, posterUrl, backdropUrl, rating, genreIds } = details;
  return {
    key: id,
    provider,
    mediaType: 'movie',
    title,
    overview,
    posterUrl,
    backdropUrl,
    rating,
    year: releaseYearOf(details.releaseDate),
    genreIds,
  };
}
