/*
 * Connects a ShellSearch to the two visible parts of the search, the field and the list of
 * suggestions. They are separate components so that a scaffold can place them apart; the search
 * object and the list's id hold them together.
 */
import { SearchQueryField } from '../../orvy_design/shells/search_query_field.tsx';
import {
  SearchSuggestionList,
  suggestionRowId,
} from '../../screens/search/search_suggestion_list.tsx';
import type { ShellSearch } from './shell_search.ts';

/**
 * Both components use this id, so only one such pair may be in the document at a time.
 */
const LIST_ID = 'search-suggestions';

interface ShellSearchFieldProps {
  readonly search: ShellSearch;
  readonly onEscape?: () => void;
}

export function ShellSearchField({ search, onEscape }: ShellSearchFieldProps) {
  const { suggestions, highlightedIndex } = search;
  // With an index of -1 this is undefined, and the field then names no row as highlighted.
  const highlighted = suggestions[highlightedIndex];
  return (
    <SearchQueryField
      field={search.field}
      text={search.text}
      hint={search.hint}
      onType={search.type}
      onFocus={search.reopen}
      onLeave={search.dismiss}
      onArrow={search.moveHighlight}
      onEnter={search.submitHighlighted}
      onEscape={onEscape}
      listId={suggestions.length > 0 ? LIST_ID : undefined}
      highlightedId={highlighted && suggestionRowId(highlighted)}
    />
  );
}

interface ShellSuggestionsProps {
  readonly search: ShellSearch;
  readonly maxHeight: number;
}

/**
 * Doesn't look at `isPanelOpen`: whoever renders it decides whether it shows.
 */
export function ShellSuggestions({ search, maxHeight }: ShellSuggestionsProps) {
  return (
    <SearchSuggestionList
      id={LIST_ID}
      suggestions={search.suggestions}
      isLoading={search.isLoading}
      highlightedIndex={search.highlightedIndex}
      maxHeight={maxHeight}
      onSelect={search.open}
      onHighlight={search.highlight}
    />
  );
}
