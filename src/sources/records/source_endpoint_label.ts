/*
 * Shortens a source's address to its host and port, so that the path and query, where a playlist
 * link can carry a password, stay out of the label. An Xtream source has its user name in front
 * unless the caller hides it.
 */
import { Address } from '../../platform/address/address.ts';
import { SourceKind } from './source_kind.ts';
import type { SourceRecord } from './source_record.ts';

const MAX_LENGTH = 48;

/** The short address that stands under a source's name; none when it has no address. */
export function sourceEndpointLabel(
  { type, configValues }: Pick<SourceRecord, 'type' | 'configValues'>,
  { hideUsername = false }: { hideUsername?: boolean } = {},
): string | undefined {
  const { baseUrl, m3uUrl, username } = configValues;
  if (type === SourceKind.m3u) return addressLabel(m3uUrl);
  // Any other kind, an unknown one too, falls back to m3uUrl, but only where baseUrl is missing
  // altogether.
  if (type !== SourceKind.xtream) return addressLabel(baseUrl ?? m3uUrl);
  const user = username?.trim() || undefined;
  const address = addressLabel(baseUrl);
  if (address === undefined) return user;
  return hideUsername || user === undefined ? address : `${user} · ${address}`;
}

function addressLabel(text = ''): string | undefined {
  const trimmed = text.trim();
  if (trimmed === '') return undefined;
  const address = Address.parse(trimmed);
  if (address?.host) {
    return address.port === undefined ? address.host : `${address.host}:${address.port}`;
  }
  // The ellipsis takes one of the 48 places, hence the cut after 47.
  return trimmed.length > MAX_LENGTH ? `${trimmed.slice(0, MAX_LENGTH - 1)}…` : trimmed;
}
