const WEB_SCHEME = /^https?:\/\//i;

/**
 * A web address as people type it, completed: they leave out the scheme, and telephones begin it with a
 * capital, which players don't understand. An empty text stays empty.
 */
export function typedAddress(typed: string, usualScheme: 'http' | 'https'): string {
  const text = typed.trim();
  if (text === '') return '';
  return WEB_SCHEME.test(text)
    ? text.replace(WEB_SCHEME, (scheme) => scheme.toLowerCase())
    : `${usualScheme}://${text}`;
}
