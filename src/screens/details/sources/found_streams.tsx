/*
 * Decides what people see of a stream search: the streams, its progress, an error, or a panel on
 * why there are none. It ranks the streams found so far and hands them to the caller's children,
 * which draw them. The order of the checks matters, since several states can hold at once, such as
 * streams that are there while other sources are still searching. Retrying invalidates the same
 * provider that is being watched, which starts the search anew.
 */
import searchOffIcon from '@material-symbols/svg-400/rounded/search_off-fill.svg';
import type { ReactNode } from 'react';
import type { StreamCandidateList } from '../../../catalog/candidates/stream_candidate_list.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ErrorStatePanel } from '../../../orvy_design/state_panel/error_state_panel.tsx';
import type { AsyncProvider } from '../../../platform/providers/providers.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { demoModeProvider } from '../../../sources/store/demo_source.ts';
import { NoSourcePanel, NoStreamPanel } from './no_stream_panel.tsx';
import { SourceSearchProgressLine } from './source_search_progress_line.tsx';
import { useHasSources } from './use_has_sources.ts';
import { useRankedCandidates } from './use_ranked_candidates.ts';

interface FoundStreamsProps {
  readonly candidates: AsyncProvider<TitleStreamCandidates>;
  /** What the title was played from before. */
  readonly chosen: AsyncProvider<ChosenStream>;
  /** Names the buttons, like "discovery:retry". */
  readonly focusArea: 'discovery' | 'tv-picker';
  /** Before the first answer. */
  readonly loadingView?: ReactNode;
  /** Closes what shows the streams, and leads to another page. */
  readonly onLeave: (location: string) => void;
  /** Draws the streams, of which there is at least one. */
  readonly children: (ranked: StreamCandidateList) => ReactNode;
}

/** The streams of a title as they are found, or why there are none. */
export function FoundStreams(props: FoundStreamsProps) {
  const { candidates, chosen, focusArea, loadingView, onLeave, children } = props;
  const { candidates: texts } = useTexts();
  const providers = useProviders();
  const { value: found, isLoading, hasError, error } = useProvider(candidates);
  // Doesn't wait for the earlier choice, so the order can still change once that has loaded.
  const ranked = useRankedCandidates(found, useProvider(chosen).value);
  const isDemo = useProvider(demoModeProvider);
  const hasSources = useHasSources();
  const retry = () => providers.invalidate(candidates);

  // Demo mode has streams to show without any source having been added.
  if (!hasSources && !isDemo) {
    return (
      <NoSourcePanel
        focusId={`${focusArea}:add-source`}
        focusRegion={focusArea === 'tv-picker' ? 'tv-overlay' : undefined}
        onLeave={onLeave}
      />
    );
  }
  // During a retry the old error may still be there; checking isLoading shows the progress
  // instead. A settled error comes before streams that were found earlier.
  if (hasError && !isLoading) {
    return (
      <ErrorStatePanel
        autofocus
        density="section"
        icon={searchOffIcon}
        title={texts.searchFailed}
        error={error}
        retryKey={`${focusArea}:retry`}
        onRetry={retry}
      />
    );
  }
  // One stream is enough to draw the list; the progress line stays above it until the search is
  // complete.
  if (ranked.candidates.length > 0) {
    return (
      <>
        {!found?.complete && <SourceSearchProgressLine found={found} />}
        {children(ranked)}
      </>
    );
  }
  // No answer at all yet, so the caller's own loading view goes first if it has one.
  if (!found) return loadingView ?? <SourceSearchProgressLine found={undefined} />;
  // Covers a new search over a complete but empty result too, which would otherwise claim that
  // there is no stream while sources are being asked again.
  if (isLoading || !found.complete) return <SourceSearchProgressLine found={found} />;
  return <NoStreamPanel onRetry={retry} onLeave={onLeave} />;
}
