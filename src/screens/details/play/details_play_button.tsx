/*
 * Turns the state of a stream search into one button and the words beneath it. The ranked streams
 * and what was played before decide between four faces: play the recommended stream, show that the
 * search goes on, say what can be done when nothing was found, or open the list of streams.
 * Pressing play first hands the ranked streams to rememberOtherCandidates and then calls onPlay.
 * On mobile a tappable source line takes the place of the note while there are streams or a search
 * is running.
 */
import playIcon from '@material-symbols/svg-400/rounded/play_arrow-fill.svg';
import searchIcon from '@material-symbols/svg-400/rounded/search.svg';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import {
  haveAllAnswered,
  type TitleStreamCandidates,
} from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { appSurfaceProvider } from '../../../core/environment/surface_detection.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useRouter } from '../../../platform/navigator/use_page.ts';
import type { AsyncValue } from '../../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { sourcesNotifierProvider } from '../../../sources/store/sources_notifier.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';
import { episodeProgressFraction } from '../facts/episode_facts.ts';
import { rememberOtherCandidates } from '../sources/choose_candidate.ts';
import { useHasSources } from '../sources/use_has_sources.ts';
import { useRankedCandidates } from '../sources/use_ranked_candidates.ts';
import { useSearchProgressText } from '../sources/use_search_progress_text.ts';
import styles from './play_button.module.css';
import { PlayButton, type PlayButtonFace } from './play_button.tsx';
import { SourceStatusLine } from './source_status_line.tsx';

interface DetailsPlayButtonProps {
  readonly found: AsyncValue<TitleStreamCandidates>;
  /** What the title was played from before. */
  readonly chosen: AsyncValue<ChosenStream>;
  readonly onPlay: (candidate: StreamCandidate) => void;
  /** Something is on its way from this page to the player. */
  readonly isStarting: boolean;
  /** Of what is to be resumed. */
  readonly resumed: PlaybackProgressRecord | undefined;
  /** "S2E5". */
  readonly episodeCode?: string | undefined;
  /** What to search for when no stream was found. */
  readonly title: string;
  /** By now a source that was away may have it. */
  readonly lookAgain: () => void;
  /** Lets people choose a stream. */
  readonly onShowSources: () => void;
}

/** Plays the best stream of a title at one press, or lets people choose where none is surely the title. */
export function DetailsPlayButton(props: DetailsPlayButtonProps) {
  const { found, chosen, onPlay, isStarting, resumed, onShowSources } = props;
  const providers = useProviders();
  const surface = useProvider(appSurfaceProvider);
  const { candidates: streams, recommended } = useRankedCandidates(found.value, chosen.value);
  const isChosenKnown = chosen.hasValue || chosen.hasError;
  // The recommendation is held back until the earlier choice has loaded or failed, because the
  // ranking depends on it and could otherwise swap the stream under a finger.
  const best = isChosenKnown ? recommended : undefined;
  const texts = usePlayTexts(props);
  const { candidates } = useTexts();
  const searchText = useSearchProgressText(found.value);
  const missing = useMissingFace(props);
  // That may take minutes, in which people can choose from what the other sources have.
  const isReading = found.value && !found.value.complete && haveAllAnswered(found.value);
  // With two streams found and all sources answered, this is true although complete is false, so
  // people can choose already. With no streams the same state still counts as searching, since
  // reading on may bring the first one.
  const hasEnded = found.hasError || found.value?.complete || (isReading && streams.length > 0);
  const isSearching = found.isLoading || !isChosenKnown || !hasEnded;

  const play = (candidate: StreamCandidate) => {
    // Must come before onPlay, so that the alternatives are in place when the player starts.
    rememberOtherCandidates(providers, streams, candidate);
    onPlay(candidate);
  };
  const face = (): Face => {
    const progress = episodeProgressFraction(resumed);
    const playable = { label: texts.exact, icon: playIcon, progress, isBusy: isStarting };
    // Comes before the check for searching: a recommended stream can be played while slower
    // sources are still being asked.
    if (best) {
      const onPressed = () => play(best);
      return { ...playable, onPressed, note: sourceTextOf(best) };
    }
    // The empty note is not undefined, so outside mobile its paragraph is still rendered; on
    // mobile the source line falls back to searchText.
    if (isSearching) return { label: texts.plain, isBusy: true, note: isReading ? searchText : '' };
    if (streams.length === 0) return missing;
    // There are streams, but the ranking recommends none of them, so the press opens the list
    // instead of playing a guess.
    return { ...playable, onPressed: onShowSources, note: candidates.uncertainMatch };
  };
  const { note, ...button } = face();
  const hasSourceLine = surface === 'mobile' && (streams.length > 0 || isSearching);
  return (
    <div className={styles.place} data-surface={surface}>
      <PlayButton {...button} surface={surface} />
      {hasSourceLine ? (
        <SourceStatusLine
          text={note || searchText}
          isSearching={!best && isSearching}
          count={streams.length}
          onTap={onShowSources}
        />
      ) : (
        note !== undefined && <p className={styles.note}>{note}</p>
      )}
    </div>
  );
}

interface Face extends PlayButtonFace {
  readonly note?: string;
}

function sourceTextOf({ sourceName, qualityLabel }: StreamCandidate): string {
  // Gives "Home · 1080p" for a source called Home with that label, and just "Home" without one.
  return qualityLabel ? `${sourceName} · ${qualityLabel}` : sourceName;
}

/** What the button says when it plays; without the episode while that may still change. */
function usePlayTexts({ resumed, episodeCode }: DetailsPlayButtonProps) {
  const { play } = useTexts();
  const plain = resumed ? play.resume : play.play;
  // Without an episode code, as when there is no play target yet, both texts are the same. With
  // "S2E5" and progress, plain is play.resume and exact is play.resumeEpisode("S2E5").
  if (!episodeCode) return { plain, exact: plain };
  return {
    plain,
    exact: resumed ? play.resumeEpisode(episodeCode) : play.playEpisode(episodeCode),
  };
}

/** What is left to do where nothing was found. */
function useMissingFace({ found, title, lookAgain }: DetailsPlayButtonProps) {
  const { play, candidates } = useTexts();
  const router = useRouter();
  // Selects the name of the first active source whose index failed; a list that hasn't loaded
  // counts as empty.
  const unreadable = useProvider(
    sourcesNotifierProvider,
    ({ value = [] }) =>
      value.find((source) => source.isActive && source.indexState === 'error')?.name,
  );
  const hasSources = useHasSources();
  const query = title.trim();
  // These checks follow the hooks above, which have to run on each render. A failed search is
  // reported before a lack of sources, and a blank title leaves nothing to search for.
  if (found.hasError) return { label: play.nothingAvailable };
  if (!hasSources) return { label: play.noSource };
  if (query === '') return { label: play.nothingAvailable };
  return {
    label: play.searchSources,
    icon: searchIcon,
    note: unreadable ? candidates.oneUnhealthy(unreadable) : play.notFoundAutomatically,
    onPressed: () => {
      // Looks again before leaving, so that the new lookup doesn't wait for people to come back.
      // URLSearchParams escapes the title: "Tom & Jerry" becomes q=Tom+%26+Jerry.
      lookAgain();
      void router.push(`/search?${new URLSearchParams({ q: query })}`);
    },
  };
}
