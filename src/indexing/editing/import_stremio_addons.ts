import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { signOutSignalProvider } from '../../core/session/sign_out_signal.ts';
import { isHttpUrl } from '../../platform/address/is_http_url.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import {
  type StremioAccountAddon,
  stremioAccountClientProvider,
} from '../../sources/stremio/account/stremio_account_client.ts';
import { wholeAddonAddress } from '../../sources/stremio/client/addon_address.ts';
import { addStremioAddon } from './add_source.ts';
import { addonConfig } from './typed_source.ts';

export const StremioAddonImportStatus = enumeration('StremioAddonImportStatus', [
  'fresh',
  'alreadyPresent',
  'unsupported',
]);
export type StremioAddonImportStatus = ValueOf<typeof StremioAddonImportStatus>;

export interface StremioAddonImportRow {
  readonly addon: StremioAccountAddon;
  readonly status: StremioAddonImportStatus;
  readonly isSelected: boolean;
}

interface FailedImport {
  readonly name: string;
  readonly error: unknown;
}

export interface StremioImportResult {
  readonly imported: number;
  /** In the order in which they were tried. */
  readonly failed: readonly FailedImport[];
}

/** Reads an account's addons, the new ones already chosen. */
export async function loadStremioImportRows(
  providers: Reader,
  authKey: string,
): Promise<readonly StremioAddonImportRow[]> {
  const addons = await providers.read(stremioAccountClientProvider).addonCollection(authKey);
  const sources = await providers.read(sourcesRepositoryProvider).listSources();
  // Some stand in an account twice.
  const byAddress = new Map(addons.map((addon) => [wholeAddonAddress(addon.transportUrl), addon]));
  return [...byAddress.values()].map((addon) => {
    const status = statusOf(addon, sources);
    return { addon, status, isSelected: status === 'fresh' };
  });
}

/**
 * One after the other, so that each takes its place behind the last. One that fails stops no other; the end of the
 * session stops all, since the next one must not get the rest.
 */
export async function importStremioAddons(
  providers: Reader,
  rows: readonly StremioAddonImportRow[],
): Promise<StremioImportResult> {
  const chosen = rows.filter(({ isSelected, status }) => isSelected && status === 'fresh');
  const failed: FailedImport[] = [];
  const signal = providers.read(signOutSignalProvider);
  for (const { addon } of chosen) {
    try {
      await addStremioAddon(providers, addon.transportUrl, { signal });
    } catch (error) {
      signal.throwIfAborted();
      // It was reported where it failed.
      failed.push({ name: addon.name, error });
    }
  }
  return { imported: chosen.length - failed.length, failed };
}

function statusOf(
  { transportUrl }: StremioAccountAddon,
  present: readonly SourceRecord[],
): StremioAddonImportStatus {
  if (!isHttpUrl(transportUrl)) return 'unsupported';
  const { recordId } = addonConfig(transportUrl, present);
  return present.some(({ id }) => id === recordId) ? 'alreadyPresent' : 'fresh';
}
