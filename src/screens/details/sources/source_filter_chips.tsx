/*
 * Derives the sources from a list of streams and draws them as chips, led by one that stands for
 * all. The chips keep no state of their own: a tap reports an id, and the caller hands it back as
 * the selected one.
 */
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { ChipButton } from '../../../orvy_design/controls/chip_button.tsx';
import styles from './sources.module.css';

interface SourceFilterOption {
  readonly id: string;
  readonly name: string;
}

/** Each source once, in the order of its best stream. */
export function sourcesOf(candidates: readonly StreamCandidate[]): readonly SourceFilterOption[] {
  // A Map keeps the order of insertion, so with streams from B, A, B the sources come out as B, A.
  // The name of the first stream counts, even if a later one names the same source differently.
  const names = new Map<string, string>();
  for (const { sourceId, sourceName } of candidates) {
    if (!names.has(sourceId)) names.set(sourceId, sourceName);
  }
  return [...names].map(([id, name]) => ({ id, name }));
}

interface SourceFilterChipsProps {
  readonly sources: readonly SourceFilterOption[];
  /** None stands for all. */
  readonly selectedId: string | undefined;
  readonly onChanged: (sourceId: string | undefined) => void;
}

export function SourceFilterChips({ sources, selectedId, onChanged }: SourceFilterChipsProps) {
  const { candidates: texts } = useTexts();
  // The chip for all has undefined as its id, which makes it the selected one whenever no source
  // is chosen.
  const options = [{ id: undefined, name: texts.allSources }, ...sources];
  return (
    <div className={styles.chips} role="radiogroup">
      {options.map(({ id, name }) => (
        <div key={id ?? ''}>
          <ChipButton
            label={name}
            isSelected={id === selectedId}
            isCompact
            focusId={`source_filter_${id ?? 'all'}`}
            onSelected={() => onChanged(id)}
          />
        </div>
      ))}
    </div>
  );
}
