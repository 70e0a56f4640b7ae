import { Address } from '../../../platform/address/address.ts';
import { SourceKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { panelAccountOf, panelAddress } from '../../../sources/xtream/client/panel_account.ts';

/** What of a source decides about its guide. */
export type GuideSource = Pick<
  SourceRecord,
  'id' | 'name' | 'type' | 'configValues' | 'epgUrl' | 'sortOrder'
>;

/** The address of the guide that comes with a source: the user's own choice, else that of its panel. */
export function guideUrlOfSource(
  source: Pick<SourceRecord, 'type' | 'configValues' | 'epgUrl'>,
): Address | undefined {
  const ownUrl = source.epgUrl?.trim();
  if (ownUrl) return Address.parse(ownUrl);
  const account =
    source.type === SourceKind.xtream ? panelAccountOf(source.configValues) : undefined;
  return account && Address.parse(panelAddress(account, 'xmltv.php'));
}
