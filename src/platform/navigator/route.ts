import type { ReactNode } from 'react';
import type { Page, PageKind } from './page.ts';

/** What a page learns about how it was reached. */
export interface RouterState {
  /** Path and query, as asked for. */
  readonly location: string;
  /** The page's own path without the query: also its name. */
  readonly path: string;
  /** The path as the routes write it, "/details/:id": what of it may be told to others. */
  readonly pattern: string;
  readonly pathParameters: Readonly<Record<string, string>>;
  readonly query: Readonly<Record<string, string>>;
  /** An object that travels with the navigation and is no part of the address. */
  readonly extra: unknown;
  readonly pageKey: string;
}

/** Paths are absolute at the top and relative below; `:name` takes any one segment. */
export type Route = PageRoute | RedirectRoute | ShellRoute;

export interface PageRoute {
  readonly path: string;
  readonly page: (state: RouterState) => Page;
  /** Their pages lie over this one. */
  readonly routes?: readonly Route[];
}

interface RedirectRoute {
  readonly path: string;
  readonly redirect: string;
}

/** Shows its routes' pages in a stack of their own, inside what `shell` draws. */
export interface ShellRoute {
  /**
   * Gets the state of the topmost page inside. The child must keep its place in the tree, or its
   * pages lose their state.
   */
  readonly shell: (state: RouterState, child: ReactNode) => ReactNode;
  readonly kind?: PageKind;
  readonly routes: readonly Route[];
}
