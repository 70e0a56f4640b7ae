import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import type { EpgGuide } from '../../../core/settings/epg_guide.ts';
import {
  asyncProvider,
  type Reader,
  type Ref,
  watchPart,
} from '../../../platform/providers/providers.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { deriveGuideList } from './derive_guide_list.ts';
import type { EpgGuideTarget } from './epg_guide_target.ts';
import type { GuideSource } from './guide_source.ts';
import { resolveGuideTargets } from './resolve_guide_targets.ts';

/** All guides of the profile, also those that are switched off. */
export const epgGuidesProvider = asyncProvider<readonly EpgGuide[]>(async (ref) => {
  const [sources, stored] = await Promise.all([
    watchGuideSources(ref),
    watchPart(ref, appSettingsProvider, ({ epgGuides }) => epgGuides),
  ]);
  return deriveGuideList(sources, stored);
});

export const epgGuideTargetsProvider = asyncProvider<readonly EpgGuideTarget[]>(async (ref) => {
  const [guides, sources] = await Promise.all([
    ref.watch(epgGuidesProvider.future),
    watchGuideSources(ref),
  ]);
  return resolveGuideTargets(guides, sources);
});

/** The targets after all changes so far: who watches them hears of the latest ones a moment later. */
export async function readGuideTargets(providers: Reader): Promise<readonly EpgGuideTarget[]> {
  await providers.read(activeSourcesProvider.future);
  return providers.read(epgGuideTargetsProvider.future);
}

/** Records change all the time while their source is indexed, and this only when the user changes something. */
function watchGuideSources(ref: Ref): Promise<readonly GuideSource[]> {
  return watchPart(ref, activeSourcesProvider, (sources) =>
    sources.map(({ id, name, type, configValues, epgUrl, sortOrder }) => ({
      id,
      name,
      type,
      configValues,
      epgUrl,
      sortOrder,
    })),
  );
}
