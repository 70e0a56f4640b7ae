import { asyncProvider, family } from '../../platform/providers/providers.ts';
import { searchGuideChannelsUseCaseProvider } from './guide_use_cases.ts';
import { epgGuideTargetsProvider } from './guides/epg_guides.ts';
import type { GuideChannelOption } from './matching/search_guide_channels.ts';

const MAX_OPTIONS = 50;

/** The channels of all guides that are on whose name or id has the text in it. */
export const guideChannelsForTextProvider = family((text: string) =>
  asyncProvider<readonly GuideChannelOption[]>(
    async (ref) => {
      const targets = await ref.watch(epgGuideTargetsProvider.future);
      const guideIds = targets.map(({ id }) => id);
      const search = ref.watch(searchGuideChannelsUseCaseProvider);
      return search({ guideIds, text, limit: MAX_OPTIONS });
    },
    { auto: true },
  ),
);
