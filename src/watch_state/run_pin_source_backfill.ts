import type { Reader } from '../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../sources/store/sources_repository.ts';
import { epgBindingRepositoryProvider } from './epg_binding_repository.ts';

/** Gives guide bindings without a source the one that their channel's id names. It never fails. */
export async function runPinSourceBackfill(providers: Reader): Promise<void> {
  try {
    const sources = await providers.read(sourcesRepositoryProvider).listSources();
    const bindings = providers.read(epgBindingRepositoryProvider);
    const count = await bindings.backfillSources(sources.map(({ id }) => id));
    if (count > 0) console.log(`[Orvy][epg] ${count} pin(s) gained their source`);
  } catch (error) {
    console.log('[Orvy][epg] pin source backfill skipped:', error);
  }
}
