/*
 * Draws one stream as a tappable row whose names, size and warning are worked out from the
 * candidate at each render, and leaves what a tap does to the caller.
 */
import { useTexts } from '../../core/texts/use_texts.ts';
import { radii } from '../../orvy_design/theme/app_theme.ts';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import { TvTappable } from '../../tv_focus/tv_tappable.tsx';
import { candidateNames, sizeText, warningText } from './candidate_facts.ts';
import { CandidateRow } from './candidate_row.tsx';
import type { StreamCandidate } from './stream_candidate.ts';

interface SourceCandidateTileProps {
  readonly candidate: StreamCandidate;
  readonly onTap: () => void;
  /**
   * Handed on as it is, so when left out `TvTappable` gets undefined.
   */
  readonly autofocus?: boolean;
}

/** One of several streams to choose from. */
export function SourceCandidateTile({ candidate, onTap, autofocus }: SourceCandidateTileProps) {
  // Only the warning takes these; names and size come from the candidate alone.
  const texts = useTexts();
  const isTv = useIsTvLayout();
  return (
    <TvTappable borderRadius={isTv ? radii.card : radii.banner} autofocus={autofocus} onTap={onTap}>
      <CandidateRow
        {...candidateNames(candidate)}
        sizeText={sizeText(candidate.sizeBytes)}
        warningText={warningText(candidate, texts)}
      />
    </TvTappable>
  );
}
