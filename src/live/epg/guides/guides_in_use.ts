/*
 * Joins the guide targets of the current profile, which come first, with those worked out from the
 * guide lists of the other profiles. The other lists are resolved against the same active sources.
 */
import { localSettingsStoreProvider } from '../../../core/settings/local_settings_store.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { deriveGuideList } from './derive_guide_list.ts';
import type { EpgGuideTarget } from './epg_guide_target.ts';
import { readGuideTargets } from './epg_guides.ts';
import { resolveGuideTargets } from './resolve_guide_targets.ts';

/** The guides that any profile on this device downloads, or each change of profile would do it anew. */
export async function readGuidesInUse(providers: Reader): Promise<readonly EpgGuideTarget[]> {
  const [own, sources, others] = await Promise.all([
    readGuideTargets(providers),
    providers.read(activeSourcesProvider.future),
    providers.read(localSettingsStoreProvider).guidesOfOtherProfiles(),
  ]);
  const targets = others.flatMap((guides) =>
    resolveGuideTargets(deriveGuideList(sources, guides), sources),
  );
  // Duplicates stay: a guide that two profiles have in common is listed twice.
  return [...own, ...targets];
}
