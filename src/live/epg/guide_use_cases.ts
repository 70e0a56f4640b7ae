/*
 * Offers refreshing, deleting and searching guides as plain functions, so that callers depend on a
 * function type instead of the repository. The providers watch `epgRepositoryProvider`: when it
 * gives another repository, they build a new function, while one that was kept from before still
 * calls the old repository. Arguments, results and rejections pass through unchanged.
 */
import { provider } from '../../platform/providers/providers.ts';
import { epgRepositoryProvider } from './epg_repository.ts';
import type { GuideRefreshRequest } from './import/guide_refreshes.ts';
import type {
  GuideChannelOption,
  SearchGuideChannelsQuery,
} from './matching/search_guide_channels.ts';

export type RefreshGuideUseCase = (request: GuideRefreshRequest) => Promise<void>;

export const refreshGuideUseCaseProvider = provider<RefreshGuideUseCase>((ref) => {
  const repository = ref.watch(epgRepositoryProvider);
  return (request) => repository.fetchGuide(request);
});

export type DeleteGuideUseCase = (guideId: string) => Promise<void>;

export const deleteGuideUseCaseProvider = provider<DeleteGuideUseCase>((ref) => {
  const repository = ref.watch(epgRepositoryProvider);
  return (guideId) => repository.deleteGuide(guideId);
});

export type SearchGuideChannelsUseCase = (
  query: SearchGuideChannelsQuery,
) => Promise<readonly GuideChannelOption[]>;

export const searchGuideChannelsUseCaseProvider = provider<SearchGuideChannelsUseCase>((ref) => {
  const repository = ref.watch(epgRepositoryProvider);
  return (query) => repository.searchGuideChannels(query);
});
