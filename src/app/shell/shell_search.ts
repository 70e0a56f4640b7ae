import type { RefObject } from 'react';
import type { SearchResultItem } from '../../screens/search/search_result_item.ts';

/** The search field above the pages of a phone and a desktop, and what is suggested below it. */
export interface ShellSearch {
  readonly text: string;
  readonly hint: string;
  /** The field itself, for whoever gives it the focus or takes it away. */
  readonly field: RefObject<HTMLInputElement | null>;
  readonly suggestions: readonly SearchResultItem[];
  readonly isLoading: boolean;
  /** Whether there is anything to show below the field. */
  readonly isPanelOpen: boolean;
  /** -1 for none. */
  readonly highlightedIndex: number;

  /** For every change that the user makes, emptying included. */
  readonly type: (text: string) => void;
  /** For when the field gains the focus. */
  readonly reopen: () => void;
  readonly submit: () => void;
  /** Opens the highlighted suggestion, or submits the text when there is none. */
  readonly submitHighlighted: () => void;
  readonly open: (suggestion: SearchResultItem) => void;
  readonly dismiss: () => void;
  readonly highlight: (index: number) => void;
  readonly moveHighlight: (step: 1 | -1) => void;
}
