/*
 * Reads an account out of a typed `get.php` address, and gives undefined unless host, username and
 * password are all there.
 */
import { Address } from '../../../platform/address/address.ts';
import { typedAddress } from '../../../platform/address/typed_address.ts';

export interface XtreamSuggestion {
  /** Scheme, host and port. */
  readonly server: string;
  readonly username: string;
  readonly password: string;
}

/** The account behind a playlist's address, where that is one that panels make. */
export function parseXtreamGetPhpLink(typed: string): XtreamSuggestion | undefined {
  const address = Address.parse(typedAddress(typed, 'http'));
  if (!address?.host || !address.path.toLowerCase().endsWith('/get.php')) return undefined;
  // Also decodes the values: `a%26b` is read as `a&b`.
  const query = new URLSearchParams(address.query);
  const username = query.get('username')?.trim() ?? '';
  const password = query.get('password')?.trim() ?? '';
  if (username === '' || password === '') return undefined;
  const port = address.port === undefined ? '' : `:${address.port}`;
  return { server: `${address.scheme}://${address.host}${port}`, username, password };
}
