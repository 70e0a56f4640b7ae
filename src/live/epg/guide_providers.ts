import { asyncProvider } from '../../platform/providers/providers.ts';
import { epgRepositoryProvider } from './epg_repository.ts';
import { epgGuideTargetsProvider } from './guides/epg_guides.ts';
import type { EpgMatchStats } from './matching/epg_match_stats.ts';
import type { GuideStatus } from './reading/guide_status.ts';

/** How old each guide is, in the order of the guides that are switched on. */
export const guideStatusesProvider = asyncProvider<readonly GuideStatus[]>(async (ref) => {
  const targets = await ref.watch(epgGuideTargetsProvider.future);
  return ref.watch(epgRepositoryProvider).guideStatuses(targets);
});

/** How many channels had a guide when they were last matched. */
export const epgCoverageProvider = asyncProvider<EpgMatchStats>((ref) =>
  ref.watch(epgRepositoryProvider).matchStats(),
);
