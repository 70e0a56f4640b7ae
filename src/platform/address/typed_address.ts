const OTHER_SCHEME = /^(?!h*t+p+s?:)[a-z][a-z\d+.-]*:\/\//i;
/**
 * What people put before a server: "http://", also with a letter lost or doubled, a space or ";" at its ":", a slash
 * too few or too many, or twice. "http:8080" is a server of that name, and "tp:lamp@tv.test" has a user "tp".
 */
const BEGINNING = /^(?:(h*t+p+s?)?\s*(?:[:;]+(?!\d+(?:[/?#]|$)|[^/?#@]*@)|(?=[/\\]{2}))[\s/\\]*)+/i;
const SERVER = /^[^/?#@]+(?=[/?#]|$)/;
/** A name without a dot, a private address, or a name that only its own network knows. */
const AT_HOME =
  /^(?:[^./?#]+|(?:10|127|169\.254|172\.(?:1[6-9]|2\d|3[01])|192\.168)(?:\.\d+)+|[^/?#:]+\.local)(?::\d*)?(?:[/?#]|$)/i;

/**
 * A web address as people type it, completed: they leave out the scheme or slip in it, and telephones begin with a
 * capital and put spaces behind dots. An empty text stays empty, and what isn't on the web as it is.
 */
export function typedAddress(typed: string, usualScheme: 'http' | 'https'): string {
  const text = typed.trim();
  if (text === '' || OTHER_SCHEME.test(text)) return text;
  const [beginning = '', scheme] = BEGINNING.exec(text) ?? [];
  const rest = text
    .slice(beginning.length)
    .replace(SERVER, (server) => server.replaceAll(/\s/g, ''));
  if (scheme) return `${/s$/i.test(scheme) ? 'https' : 'http'}://${rest}`;
  // Nobody has a certificate for what isn't on the internet.
  return `${AT_HOME.test(rest) ? 'http' : usualScheme}://${rest}`;
}
