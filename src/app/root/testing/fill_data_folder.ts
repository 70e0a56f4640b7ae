import { createPreferences } from '../../../../host/preferences/preferences.ts';
import { LEGAL_VERSION } from '../../../core/settings/legal_version.ts';
import { SourceRecord } from '../../../sources/records/source_record.ts';
import { GUEST_KEY } from '../../../sources/store/storage_keys.ts';

/** Leaves a data folder as a guest would who is past the first screens and has added sources. */
export async function fillDataFolder(
  folder: string,
  sources: readonly SourceRecord[],
): Promise<void> {
  const preferences = await createPreferences(folder);
  const values = {
    'settings.legal.acceptedVersion': LEGAL_VERSION,
    'onboarding.progress.v2': JSON.stringify({ flowPath: 'guest', completed: true }),
    [GUEST_KEY]: JSON.stringify(sources.map((source) => SourceRecord.toJson(source))),
  };
  for (const [key, value] of Object.entries(values)) await preferences.write(key, value);
  await preferences.close();
}
