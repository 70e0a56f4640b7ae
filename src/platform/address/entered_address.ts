import { isHttpUrl } from './is_http_url.ts';
import { typedAddress } from './typed_address.ts';

/** The web address that somebody typed, completed; none for anything else. */
export function enteredAddress(typed: string, usualScheme: 'http' | 'https'): string | undefined {
  const address = typedAddress(typed, usualScheme);
  return isHttpUrl(address) ? address : undefined;
}
