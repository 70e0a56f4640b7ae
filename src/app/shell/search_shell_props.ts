import type { ReactNode } from 'react';
import type { ShellSearch } from './shell_search.ts';

/** What the shells of phone and desktop get. */
export interface SearchShellProps {
  /** Path of the page on top. */
  readonly path: string;
  /**
   * Whether the page has the screen to itself: the player, or live television in full screen. The
   * shell stays mounted around it, and the pages keep their place in it.
   */
  readonly isBare: boolean;
  readonly search: ShellSearch;
  readonly profileChip: ReactNode;
  /** Closes the suggestions and leads there: a tab takes the place of what is open. */
  readonly onNavigate: (location: string) => void;
  /** The stack of pages. */
  readonly children: ReactNode;
}
