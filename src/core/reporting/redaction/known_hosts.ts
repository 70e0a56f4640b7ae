/** Everybody's hosts, which tell nothing about a user: their names may stay in crash reports. */
const KNOWN_DOMAINS = [
  'orvy.app',
  'themoviedb.org',
  'tmdb.org',
  'strem.io',
  'sentry.io',
  'github.com',
  'github.io',
  'githubusercontent.com',
];

export function isKnownHost(host: string): boolean {
  const name = host.toLowerCase();
  return KNOWN_DOMAINS.some((domain) => name === domain || name.endsWith(`.${domain}`));
}
