import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import type { Reader } from '../../platform/providers/providers.ts';

/** Deletes the databases that were set aside as damaged: stream addresses with passwords stand in them too. */
export async function deleteDamagedCopies(providers: Reader): Promise<void> {
  const { files } = providers.read(hostProvider);
  const folder = await providers.read(applicationSupportPathProvider)();
  const names = (await files.list(folder)).filter((name) => name.includes('.db.damaged-'));
  for (const name of names) await files.delete(`${folder}/${name}`);
}
