import chevron from '@material-symbols/svg-400/rounded/chevron_right.svg';
import { useEffect, useRef } from 'react';
import { useTexts } from '../../core/texts/use_texts.ts';
import { NetworkArtwork } from '../../orvy_design/artwork/network_artwork.tsx';
import { Icon } from '../../orvy_design/icons/icon.tsx';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import type { SearchResultItem } from './search_result_item.ts';
import styles from './search_suggestion_list.module.css';

interface SearchSuggestionListProps {
  /** For the field, which tells screen readers of the list. */
  readonly id: string;
  readonly suggestions: readonly SearchResultItem[];
  readonly isLoading: boolean;
  readonly highlightedIndex: number;
  readonly maxHeight: number;
  readonly onSelect: (suggestion: SearchResultItem) => void;
  /** The mouse points at another one. */
  readonly onHighlight: (index: number) => void;
}

/** What the search field suggests. What is found stays while more is looked for. */
export function SearchSuggestionList(props: SearchSuggestionListProps) {
  const { id, suggestions, isLoading, highlightedIndex, maxHeight, onSelect, onHighlight } = props;
  const { shell } = useTexts();
  if (suggestions.length === 0) return isLoading && <Loading />;
  return (
    <div className={styles.panel}>
      <div
        id={id}
        role="listbox"
        aria-label={shell.suggestions}
        className={styles.list}
        style={{ maxHeight }}
      >
        {suggestions.map((suggestion, index) => (
          <SuggestionRow
            key={suggestion.id}
            suggestion={suggestion}
            isHighlighted={index === highlightedIndex}
            onSelect={() => onSelect(suggestion)}
            onPointedAt={() => onHighlight(index)}
          />
        ))}
      </div>
    </div>
  );
}

function Loading() {
  return (
    <div className={`${styles.panel} ${styles.loading}`}>
      <BrandLoader size="md" />
    </div>
  );
}

export function suggestionRowId(suggestion: SearchResultItem): string {
  return `search-suggestion-${suggestion.id}`;
}

interface SuggestionRowProps {
  readonly suggestion: SearchResultItem;
  readonly isHighlighted: boolean;
  readonly onSelect: () => void;
  readonly onPointedAt: () => void;
}

function SuggestionRow({ suggestion, isHighlighted, onSelect, onPointedAt }: SuggestionRowProps) {
  const row = useRef<HTMLDivElement>(null);
  useEffect(() => {
    // A row under the mouse is in sight already, and must not move away from it.
    if (isHighlighted && !row.current?.matches(':hover')) {
      row.current?.scrollIntoView({ block: 'nearest' });
    }
  }, [isHighlighted]);
  return (
    <div
      ref={row}
      id={suggestionRowId(suggestion)}
      role="option"
      aria-selected={isHighlighted}
      className={styles.row}
      // The field keeps the focus, and a phone its keyboard, until the choice is made.
      onMouseDown={(event) => event.preventDefault()}
      onPointerMove={({ pointerType }) => {
        // Not when the list merely opens below a resting mouse: Enter would pick what lies there.
        if (!isHighlighted && pointerType === 'mouse') onPointedAt();
      }}
      onClick={onSelect}
    >
      <SuggestionPreview suggestion={suggestion} />
      <div className={styles.texts}>
        <div className={styles.title}>{suggestion.title}</div>
        <div className={styles.subtitle}>{suggestion.subtitle}</div>
      </div>
      <Icon image={chevron} size={20} className={styles.chevron} />
    </div>
  );
}

function SuggestionPreview({ suggestion }: { suggestion: SearchResultItem }) {
  const { id, kind, imageUrl, icon } = suggestion;
  const iconTile = (
    <div className={styles.iconTile}>
      <Icon image={icon} size={18} />
    </div>
  );
  return (
    <div
      className={styles.preview}
      data-kind={kind}
      data-testid={`search-suggestion-preview-${id}`}
    >
      {imageUrl ? <NetworkArtwork url={imageUrl} fadeInMs={120} errorView={iconTile} /> : iconTile}
    </div>
  );
}
