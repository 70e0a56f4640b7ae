/*
 * Walks a tree of routes along a location's segments and returns a stack of entries or a redirect.
 * Shells take no segments, other routes take those of their pattern, and a match needs all
 * segments used up. Each step hands down a new progress instead of altering the old, so after a
 * failed branch the next route starts from the same place.
 */
import { decodeSegment } from '../address/decode_segment.ts';
import { PageEntry } from './entries.ts';
import type { Entries } from './entries.ts';
import { pathOf } from './location.ts';
import type { ParsedLocation } from './location.ts';
import type { Route, RouterState } from './route.ts';

type Match = { readonly entries: Entries } | { readonly redirect: string };

/** Finds the pages a location stands for, lowest first. Of two routes that fit, the first wins. */
export function matchLocation(
  routes: readonly Route[],
  location: ParsedLocation,
  extra: unknown,
): Match | undefined {
  return matchRoutes(routes, { location, extra, depth: 0, pattern: [], pathParameters: {} });
}

interface Progress {
  readonly location: ParsedLocation;
  readonly extra: unknown;
  /** How many segments the routes above have taken. */
  readonly depth: number;
  readonly pattern: readonly string[];
  readonly pathParameters: RouterState['pathParameters'];
}

function matchRoutes(routes: readonly Route[], progress: Progress): Match | undefined {
  for (const [index, route] of routes.entries()) {
    const match = matchRoute(route, index, progress);
    if (match) return match;
  }
  return undefined;
}

function matchRoute(route: Route, index: number, progress: Progress): Match | undefined {
  if ('shell' in route) {
    const inner = matchRoutes(route.routes, progress);
    if (!inner || 'redirect' in inner) return inner;
    // The index tells apart shells that begin at the same path: the second route at the root gets
    // `shell 1 of /`.
    const key = `shell ${index} of ${pathTo(progress)}`;
    return { entries: [{ type: 'shell', key, route, entries: inner.entries }] };
  }

  const next = takeSegments(route.path, progress);
  if (!next) return undefined;
  const isWhole = next.depth === progress.location.segments.length;
  // A redirect must take the rest of the location; fitting its beginning is not enough.
  if ('redirect' in route) return isWhole ? { redirect: route.redirect } : undefined;

  // For `/films/7`, a route `films` leaves one segment, which a child like `:id` must take; the
  // result is two pages. Once nothing is left, children are not tried, not even one with an empty
  // path.
  const inner = isWhole ? { entries: [] } : matchRoutes(route.routes ?? [], next);
  // A redirect further in replaces the whole stack, so the pages above it are dropped.
  if (!inner || 'redirect' in inner) return inner;
  return { entries: [new PageEntry(stateOf(next), route.page), ...inner.entries] };
}

function takeSegments(pattern: string, progress: Progress): Progress | undefined {
  const wanted = pattern.split('/').filter((segment) => segment !== '');
  // Copied, because a later segment may still fail after a parameter was set. A name used again
  // further down replaces the value from above.
  const pathParameters = { ...progress.pathParameters };
  for (const [index, segment] of wanted.entries()) {
    const given = progress.location.segments[progress.depth + index];
    if (given === undefined) return undefined;
    if (segment.startsWith(':')) pathParameters[segment.slice(1)] = decodeSegment(given);
    else if (segment !== decodeSegment(given)) return undefined;
  }
  return {
    ...progress,
    depth: progress.depth + wanted.length,
    pattern: [...progress.pattern, ...wanted],
    pathParameters,
  };
}

function stateOf(progress: Progress): RouterState {
  const { location, extra, pathParameters } = progress;
  const path = pathTo(progress);
  // Each page has its own path but the query of the whole: under `/films/7?x=1` the lower page
  // gets `/films?x=1`. As its key is the path alone, another query keeps the key.
  return {
    location: path + location.location.slice(location.path.length),
    path,
    pattern: pathOf(progress.pattern),
    pathParameters,
    query: location.query,
    extra,
    pageKey: path,
  };
}

function pathTo(progress: Progress): string {
  return pathOf(progress.location.segments.slice(0, progress.depth));
}
