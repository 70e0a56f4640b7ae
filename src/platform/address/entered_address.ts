import { isHttpUrl } from './is_http_url.ts';
import { typedAddress } from './typed_address.ts';

const ANY_SCHEME = /^[a-z][a-z\d+.-]*:\/\//i;

/** The web address that somebody typed, completed; none for anything else. */
export function enteredAddress(typed: string, usualScheme: 'http' | 'https'): string | undefined {
  const text = typed.trim();
  const address = ANY_SCHEME.test(text) ? text : typedAddress(text, usualScheme);
  return isHttpUrl(address) ? address : undefined;
}
