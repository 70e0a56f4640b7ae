import type { ReactNode } from 'react';
import type { PageRoute, Route, RouterState } from '../../platform/navigator/route.ts';
import { slideRoutePage } from './route_pages.tsx';

/** A page pushed over the one that it belongs to. */
export function slideRoute(
  path: string,
  screen: (state: RouterState) => ReactNode,
  routes?: readonly Route[],
): PageRoute {
  return { path, page: (state) => slideRoutePage(screen(state)), routes };
}

/** One path parameter; the empty text where there is none. */
export function parameter({ pathParameters }: RouterState, name: string): string {
  return pathParameters[name] ?? '';
}
