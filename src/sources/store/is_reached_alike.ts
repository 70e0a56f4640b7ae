import { typedAddress } from '../../platform/address/typed_address.ts';
import { sameValue } from '../../platform/providers/providers.ts';
import { SourceKind } from '../records/source_kind.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { wholeAddonAddress } from '../stremio/client/addon_address.ts';
import { panelAccountOf } from '../xtream/client/panel_account.ts';

type Reached = Pick<SourceRecord, 'type' | 'configValues'>;

/** Whether two records lead to the same, however the address was typed, or written by an earlier version. */
export function isReachedAlike(one: Reached, other: Reached): boolean {
  return one.type === other.type && sameValue(wayTo(one), wayTo(other));
}

function wayTo({ type, configValues }: Reached): unknown {
  const { baseUrl = '', m3uUrl = '' } = configValues;
  if (type === SourceKind.m3u) return plain(typedAddress(m3uUrl, 'http'));
  if (type === SourceKind.stremio) return plain(wholeAddonAddress(baseUrl));
  const account = type === SourceKind.xtream ? panelAccountOf(configValues) : undefined;
  return account ? { ...account, baseUrl: plain(account.baseUrl) } : configValues;
}

/** Servers don't tell capitals apart, and the usual port may be left out. */
function plain(address: string): string {
  return URL.canParse(address) ? new URL(address).href : address;
}
