export interface ParsedLocation {
  /** Path and query. */
  readonly location: string;
  readonly path: string;
  readonly segments: readonly string[];
  readonly query: Readonly<Record<string, string>>;
}

/** Takes an address within the app apart; what is no valid address stays as it is written. */
export function parseLocation(text: string): ParsedLocation {
  const [address = ''] = text.split('#', 1);
  const queryStart = address.indexOf('?');
  const path = queryStart < 0 ? address : address.slice(0, queryStart);
  const query = queryStart < 0 ? '' : address.slice(queryStart);
  const segments = path.split('/').filter((segment) => segment !== '');
  const cleanPath = pathOf(segments);
  return {
    location: cleanPath + (query === '?' ? '' : query),
    path: cleanPath,
    segments,
    query: Object.fromEntries(new URLSearchParams(query)),
  };
}

export function pathOf(segments: readonly string[]): string {
  return `/${segments.join('/')}`;
}
