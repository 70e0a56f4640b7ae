import { SourceConfigError } from '../../app/errors/source_exception.ts';
import { Address } from '../../platform/address/address.ts';
import type { SourceConfig } from '../records/source_config.ts';

/** Where the playlist of a source lies; people often leave out the "http://". */
export function m3uPlaylistUri(config: SourceConfig): Address {
  const typed = (config['m3uUrl'] ?? '').trim();
  if (typed === '') throw new SourceConfigError();
  const address = Address.parse(/^https?:\/\//.test(typed) ? typed : `http://${typed}`);
  if (!address) throw new SourceConfigError();
  return address;
}
