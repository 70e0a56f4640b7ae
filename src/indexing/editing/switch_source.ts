import type { Reader } from '../../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { setSourceActive } from '../refresh/change_source.ts';
import { revalidateSource } from './update_source.ts';

/** What the switch of a source does. One that failed its last check is checked anew when it is wanted again. */
export async function switchSource(
  providers: Reader,
  sourceId: string,
  isWanted: boolean,
): Promise<void> {
  const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
  const isToBeChecked = isWanted && source?.health === 'unhealthy';
  await setSourceActive(providers, sourceId, isWanted);
  if (isToBeChecked) await revalidateSource(providers, sourceId);
}
