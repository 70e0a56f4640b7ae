/*
 * Shows the episodes of the series a request belongs to in a draggable sheet, and hands back a new
 * request for the episode tapped. The result travels through the sheet's close callback: with a
 * resolved request it is the choice, without one it means none. The picker holds the season and
 * passes it to a separate list, which loads that season's episodes and works out how much of each
 * was watched. While one episode is being resolved the rows take no taps, and a failure leaves the
 * sheet open for another try.
 */
import errorIcon from '@material-symbols/svg-400/rounded/error.svg';
import { type ReactNode, useState } from 'react';
import { tryResolveEpisode } from '../../catalog/episodes/resolve_episode.ts';
import {
  shownEpisodesProvider,
  shownSeriesProvider,
} from '../../catalog/own_titles/shown_title.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { TmdbEpisode } from '../../catalog/tmdb/tmdb_titles.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { useIsShown } from '../../orvy_design/pages/use_is_shown.ts';
import { SheetHeader, showDraggableSheet } from '../../orvy_design/panels/draggable_sheet.tsx';
import { ProgressCircle } from '../../orvy_design/progress/progress_circle.tsx';
import type { Layers } from '../../platform/navigator/router.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import type { ContentIdentity } from '../../watch_state/content_identity.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import styles from './episode_picker.module.css';
import { EpisodePickerRow } from './episode_picker_row.tsx';
import { SeasonChips } from './season_chips.tsx';

const SHEET_HEIGHTS = { initial: 0.65, min: 0.4, max: 0.92 };
/**
 * Caps the wait at one minute, so that an answer that never comes can't leave the rows blocked.
 */
const RESOLVE_LIMIT_MS = 60_000;
/**
 * Stands in when the identity carries no season number.
 */
const FIRST_SEASON = 1;

/**
 * The identity is checked once, before the sheet opens, so the components below can read it
 * without a check of their own.
 */
type SeriesRequest = PlaybackRequest & { readonly identity: ContentIdentity };

/** Lets the viewer choose another episode, which is then ready to play; none when the list is closed without. */
export async function showEpisodePicker(
  layers: Layers,
  request: PlaybackRequest,
): Promise<PlaybackRequest | undefined> {
  // Without an identity there is no series to look up, so no sheet opens and the caller gets the
  // same undefined as after a plain close.
  const { identity } = request;
  if (!identity) return undefined;
  // The checked identity is put back into a copy, because checking the local constant doesn't
  // narrow the type of the request itself.
  return showDraggableSheet<PlaybackRequest>(layers, SHEET_HEIGHTS, (close) => (
    <EpisodePicker request={{ ...request, identity }} close={close} />
  ));
}

interface EpisodePickerProps {
  readonly request: SeriesRequest;
  readonly close: (chosen?: PlaybackRequest) => void;
}

function EpisodePicker({ request, close }: EpisodePickerProps) {
  const { provider: idProvider, contentId: id, seasonNumber, episodeNumber } = request.identity;
  // What plays only gives the first value; from then on the chips change it.
  const [chosenSeason, setSeason] = useState(seasonNumber ?? FIRST_SEASON);
  const { isBusy, hasFailed, playEpisode } = useEpisodeChoice(request, close);
  const shown = useProvider(shownSeriesProvider({ id, idProvider }));
  // Until the details are ready the title is blank and there are no chips, but the list below
  // already loads the chosen season.
  const series = shown.status === 'ready' ? shown.details : undefined;
  const seasons = series?.seasons ?? [];
  // What plays may be kept in a season that its series had once.
  const isThere = seasons.some((one) => one.seasonNumber === chosenSeason);
  // With 3 chosen and only seasons 1 and 2 there, the list shows 1, while the state still holds 3.
  // A season numbered 0 is kept, since only a missing number falls through.
  const season = isThere ? chosenSeason : (seasons[0]?.seasonNumber ?? chosenSeason);
  const texts = useTexts().player;
  return (
    <>
      <SheetHeader title={series?.name ?? ''} onClose={() => close()}>
        {seasons.length > 1 && (
          <SeasonChips seasons={seasons} selected={season} onSelected={setSeason} />
        )}
        {isBusy && <div role="progressbar" className={styles.busy} />}
        {hasFailed && (
          <p role="alert" className={styles.error}>
            <Icon image={errorIcon} size={18} />
            {texts.episodeNotLoaded}
          </p>
        )}
      </SheetHeader>
      <SeasonEpisodes key={season} request={request} seasonNumber={season}>
        {(episode, progress) => (
          <EpisodePickerRow
            key={episode.episodeNumber}
            episode={episode}
            progress={progress}
            isCurrent={
              episode.seasonNumber === seasonNumber && episode.episodeNumber === episodeNumber
            }
            isBusy={isBusy}
            onTap={() => void playEpisode(episode)}
          />
        )}
      </SeasonEpisodes>
    </>
  );
}

/** One episode at a time is made ready; the one behind the list plays on meanwhile. */
function useEpisodeChoice(request: SeriesRequest, close: EpisodePickerProps['close']) {
  const providers = useProviders();
  const [isBusy, setIsBusy] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const isShown = useIsShown();
  const playEpisode = async (episode: TmdbEpisode): Promise<void> => {
    if (isBusy) return;
    setIsBusy(true);
    setHasFailed(false);
    const resolved = tryResolveEpisode(providers, request, episode);
    const startTimer = providers.read(timerProvider);
    // A rejection becomes undefined, so an error and an empty result end in the same message.
    const found = await limitWait(startTimer, RESOLVE_LIMIT_MS, resolved).catch(() => undefined);
    // The sheet may have gone during the wait. Then a late result is dropped: neither close nor
    // the state setters may run for it.
    if (!isShown()) return;
    if (found) close(found);
    setHasFailed(!found);
    setIsBusy(false);
  };
  return { isBusy, hasFailed, playEpisode };
}

interface SeasonEpisodesProps {
  readonly request: SeriesRequest;
  readonly seasonNumber: number;
  readonly children: (episode: TmdbEpisode, watchedShare: number) => ReactNode;
}

/**
 * The picker keys this by season, so another season mounts it afresh instead of reusing the old
 * one.
 */
function SeasonEpisodes({ request, seasonNumber, children }: SeasonEpisodesProps) {
  const { provider, contentId } = request.identity;
  const season = { id: contentId, idProvider: provider, seasonNumber };
  const { value, hasError } = useProvider(shownEpisodesProvider(season));
  // The rows don't wait for the watch entries: until those are there, each share is 0.
  const watched = useProvider(
    titleProgressEntriesProvider({ provider, mediaType: 'episode', contentId }),
  ).value;
  // An error shows only while there are no episodes; once a list is at hand it is drawn
  // regardless.
  if (!value) {
    return (
      <div className={styles.waiting}>
        {hasError ? <Icon image={errorIcon} size={36} /> : <ProgressCircle size={32} />}
      </div>
    );
  }
  // The entries are asked for by title, not by season, so both numbers have to match.
  const shareOf = ({ episodeNumber }: TmdbEpisode): number => {
    const row = watched?.find(
      ({ identity }) =>
        identity.seasonNumber === seasonNumber && identity.episodeNumber === episodeNumber,
    );
    // 1,800,000 ms of 2,400,000 gives 0.75, and a position beyond the length is cut to 1. No
    // entry, or a length that is missing or zero, gives 0 and avoids the division.
    return row?.durationMs ? Math.min(1, row.positionMs / row.durationMs) : 0;
  };
  return (
    <div className={styles.list}>{value.map((episode) => children(episode, shareOf(episode)))}</div>
  );
}
