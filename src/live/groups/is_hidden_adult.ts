import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { isAdultGroup } from './is_adult_group.ts';
import { countedGroupsProvider } from './live_catalog_index_provider.ts';

/** Whether a channel is for adults, also where only its group tells it, while such content is off. */
export async function isHiddenAdult(providers: Reader, channel: LiveChannel): Promise<boolean> {
  const { showAdultContent } = await providers.read(appSettingsProvider.future);
  if (showAdultContent) return false;
  if (channel.isAdult || channel.sourceId === undefined) return channel.isAdult;
  const groups = await providers.read(countedGroupsProvider(channel.sourceId).future);
  const groupKey = LiveChannel.groupKeyOrName(channel) ?? UNGROUPED;
  return groups.some((group) => group.key === groupKey && isAdultGroup(group));
}
