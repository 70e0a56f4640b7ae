/*
 * Reads a source's `m3uUrl` setting as an address, and throws SourceConfigError where its text is
 * empty or can't be parsed.
 */
import { SourceConfigError } from '../../../core/errors/source_exception.ts';
import { Address } from '../../../platform/address/address.ts';
import { typedAddress } from '../../../platform/address/typed_address.ts';
import type { SourceConfig } from '../../records/source_config.ts';

/** Where the playlist of a source lies. */
export function m3uPlaylistUri(config: SourceConfig): Address {
  const text = typedAddress(config['m3uUrl'] ?? '', 'http');
  const address = Address.parse(text);
  // Empty text is refused whatever Address.parse makes of it.
  if (text === '' || !address) throw new SourceConfigError();
  return address;
}
