interface LocatedTitle {
  /** Of the user's own titles it may hold an address. */
  readonly id: string;
  readonly provider: string;
  readonly isSeries: boolean;
  readonly season?: number;
  readonly episode?: number;
}

/** Where the page of a film or series lies. */
export function titleLocation({ id, provider, isSeries, ...numbers }: LocatedTitle): string {
  const query = new URLSearchParams({ provider });
  for (const [name, value] of Object.entries(numbers)) {
    if (value !== undefined) query.set(name, String(value));
  }
  // The colon after "movie" needs no disguise.
  const segment = encodeURIComponent(id).replaceAll('%3A', ':');
  return `/${isSeries ? 'series' : 'details'}/${segment}?${query}`;
}
