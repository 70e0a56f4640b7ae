import type { Address } from './address.ts';

/** Where an address leads, without any name or password. */
export function serverOf(address: Address): string {
  const port = address.port === undefined ? '' : `:${address.port}`;
  return `${address.scheme}://${address.host}${port}/`;
}
