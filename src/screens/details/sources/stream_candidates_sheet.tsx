/*
 * Lists the streams found for a title on a phone or desktop: the recommended one as a card, the
 * others as tiles, and chips to narrow them to one source. FoundStreams hands over the ranked
 * list, copies are dropped from it, and the source filter is applied before the rest is split into
 * recommended and others. A choice first puts the remaining streams aside for the player and only
 * then reaches the caller.
 */
import { useState } from 'react';
import {
  candidateNames,
  sizeText,
  warningText,
} from '../../../catalog/candidates/candidate_facts.ts';
import { CandidateRow } from '../../../catalog/candidates/candidate_row.tsx';
import { SourceCandidateTile } from '../../../catalog/candidates/source_candidate_tile.tsx';
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { StreamCandidateList } from '../../../catalog/candidates/stream_candidate_list.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { useGrowingCount } from '../../../orvy_design/cards/use_growing_count.ts';
import { radii } from '../../../orvy_design/theme/app_theme.ts';
import type { AsyncProvider } from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { TapArea } from '../../../tv_focus/tap_area.tsx';
import { rememberOtherCandidates } from './choose_candidate.ts';
import { FoundStreams } from './found_streams.tsx';
import { SourceFilterChips, sourcesOf } from './source_filter_chips.tsx';
import styles from './sources.module.css';

interface StreamCandidatesSheetProps {
  readonly candidates: AsyncProvider<TitleStreamCandidates>;
  readonly chosen: AsyncProvider<ChosenStream>;
  readonly onSelect: (candidate: StreamCandidate) => void;
  readonly onLeave: (location: string) => void;
}

/** All ways to play a title, the best one first. */
export function StreamCandidatesSheet({ onSelect, ...props }: StreamCandidatesSheetProps) {
  return (
    <FoundStreams {...props} focusArea="discovery">
      {(ranked) => (
        <CandidateChoice candidates={withoutCopies(ranked.candidates)} onSelect={onSelect} />
      )}
    </FoundStreams>
  );
}

interface CandidateChoiceProps {
  readonly candidates: readonly StreamCandidate[];
  readonly onSelect: (candidate: StreamCandidate) => void;
}

function CandidateChoice({ candidates, onSelect }: CandidateChoiceProps) {
  const { candidates: texts } = useTexts();
  const providers = useProviders();
  // What was last tapped, which may no longer be on offer. Everything below goes by sourceId,
  // which falls back to all sources in that case, and the choice applies again should the source
  // return.
  const [chosenSource, setChosenSource] = useState<string>();
  // Taken from all candidates and not from the shown ones: otherwise choosing one source would
  // take away the chips of the others.
  const sources = sourcesOf(candidates);
  // A source may go while the sheet is open.
  const sourceId = sources.some(({ id }) => id === chosenSource) ? chosenSource : undefined;
  const shown = candidates.filter((candidate) => !sourceId || candidate.sourceId === sourceId);
  // Built from the filtered streams, so each source has its own recommendation. There may be none,
  // and then the others are headed as the available sources.
  const { recommended, others } = new StreamCandidateList(shown);
  // The order matters: onSelect closes the sheet and starts what comes next, so the other streams
  // have to be stored before it. They come from the shown ones, so with a source chosen the player
  // gets no streams of other sources.
  const select = (candidate: StreamCandidate) => {
    rememberOtherCandidates(providers, shown, candidate);
    onSelect(candidate);
  };
  return (
    <>
      {sources.length > 1 && (
        <SourceFilterChips sources={sources} selectedId={sourceId} onChanged={setChosenSource} />
      )}
      {recommended && (
        <>
          <h3 className={styles.heading}>{texts.recommended}</h3>
          <RecommendedCandidateCard candidate={recommended} onTap={() => select(recommended)} />
        </>
      )}
      {others.length > 0 && (
        <h3 className={styles.heading}>
          {recommended ? texts.otherSources : texts.availableSources}
        </h3>
      )}
      <CandidateTiles key={sourceId} candidates={others} onSelect={select} />
    </>
  );
}

/** An addon may name thousands. */
function CandidateTiles({ candidates, onSelect }: CandidateChoiceProps) {
  // Only the first count streams are drawn, and an empty element after them is what the hook gets
  // to notice that the end is near. The key set by the parent changes with the source, so each
  // filter starts with a fresh count.
  const { count, end } = useGrowingCount(candidates.length, 'vertical');
  return (
    <div className={styles.tiles}>
      {candidates.slice(0, count).map((candidate) => (
        <SourceCandidateTile
          key={`candidate_${candidate.id}`}
          candidate={candidate}
          onTap={() => onSelect(candidate)}
        />
      ))}
      {count < candidates.length && <div ref={end} />}
    </div>
  );
}

interface RecommendedCandidateCardProps {
  readonly candidate: StreamCandidate;
  readonly onTap: () => void;
}

function RecommendedCandidateCard({ candidate, onTap }: RecommendedCandidateCardProps) {
  const texts = useTexts();
  return (
    <TapArea borderRadius={radii.banner} onTap={onTap}>
      <CandidateRow
        {...candidateNames(candidate)}
        sizeText={sizeText(candidate.sizeBytes)}
        warningText={warningText(candidate, texts)}
        isHighlighted
      />
    </TapArea>
  );
}

/** The same stream from two sources is offered once, where it ranks higher. */
function withoutCopies(candidates: readonly StreamCandidate[]): readonly StreamCandidate[] {
  // Holds the urls as text, since two objects for the same address would count as different
  // members of a set.
  const seen = new Set<string>();
  return candidates.filter(({ url }) => {
    const address = url.toString();
    // add returns the set, which is truthy, so a first sighting is recorded and kept in one step.
    // Of the urls x, y, x the third is dropped, and as the list is ranked, the better x stays.
    return !seen.has(address) && seen.add(address);
  });
}
