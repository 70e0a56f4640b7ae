/*
 * Works out which channels the mobile picker shows, and under which group. A query that is not
 * blank wins over the group; otherwise the chosen group is shown if it still exists, else the one
 * that `initialPickerGroup` names. Favorites and recents come from their own providers and carry
 * `channelIds`, while other groups and searches come from the catalog providers.
 */
import { useProvider } from '../../../platform/providers/react.tsx';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { currentLiveChannelProvider } from '../../channels/current_live_channel.ts';
import { favoriteLiveChannelsProvider } from '../../channels/favorite_live_channels.ts';
import { liveChannelSearchProvider } from '../../channels/live_channel_search.ts';
import { liveGroupChannelsProvider } from '../../channels/live_group_channels.ts';
import { liveStartGroupsProvider } from '../../channels/live_start_groups.ts';
import { recentLiveChannelsProvider } from '../../channels/recent_live_channels.ts';
import { liveCatalogIndexProvider } from '../../groups/live_catalog_index_provider.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../groups/own_groups.ts';
import { idsOf } from '../live_channel_selection.ts';
import { initialPickerGroup } from './initial_picker_group.ts';
import {
  hadFavoriteChannelsProvider,
  livePickerSelectionProvider,
} from './live_picker_selection.ts';
import { useSteadyRecents } from './use_steady_recents.ts';

/**
 * One shared list, so that the fallback is the same object on each render.
 */
const NONE: readonly LiveChannel[] = [];

interface PickerList {
  readonly hasRecents: boolean;
  readonly hasFavorites: boolean;
  /** None while people search. */
  readonly groupKey: string | undefined;
  /** What people search for. */
  readonly query: string;
  readonly channels: readonly LiveChannel[];
  readonly isLoading: boolean;
  /** For a list of the viewer's own. */
  readonly channelIds?: readonly string[];
}

/** The channels that the chosen group or search shows. */
export function usePickerList(): PickerList {
  const { groupKey: chosenKey, searchText } = useProvider(livePickerSelectionProvider);
  const current = useProvider(currentLiveChannelProvider);
  const { value: index } = useProvider(liveCatalogIndexProvider);
  const start = useProvider(liveStartGroupsProvider);
  const favorites = useProvider(favoriteLiveChannelsProvider).value ?? NONE;
  const recents = useProvider(recentLiveChannelsProvider).value ?? NONE;
  const has = { hasFavorites: favorites.length > 0, hasRecents: recents.length > 0 };

  const query = searchText.trim().toLowerCase();
  // A chosen group can vanish, such as the favorites when the last star is taken away. The choice
  // stays stored and applies again once the group is back.
  const isThere =
    (chosenKey === MY_CHANNELS_GROUP && has.hasFavorites) ||
    (chosenKey === RECENT_CHANNELS_GROUP && has.hasRecents) ||
    index?.groups.some(({ key }) => key === chosenKey);
  const startKey = start.value?.[0]?.key;
  // Until the answer is known, favorites count as having been there.
  const hadFavorites = useProvider(hadFavoriteChannelsProvider).value ?? true;
  // After a first star, `has.hasFavorites` is true but `hadFavorites` is false: the chip appears,
  // yet the opening group is chosen as if there were no favorites.
  const hasFavorites = has.hasFavorites && hadFavorites;
  const openingKey = initialPickerGroup(current, { index, startKey, ...has, hasFavorites });
  const shownKey = isThere ? chosenKey : openingKey;
  const groupKey = query ? undefined : shownKey;

  const steadyRecents = useSteadyRecents(recents, groupKey === RECENT_CHANNELS_GROUP);
  const found = useProvider(liveChannelSearchProvider(query));
  // Both lookups are hooks and must run on each render, whichever result is used below.
  const ofGroup = useProvider(liveGroupChannelsProvider(groupKey ?? ''));
  if (groupKey === MY_CHANNELS_GROUP || groupKey === RECENT_CHANNELS_GROUP) {
    const channels = groupKey === MY_CHANNELS_GROUP ? favorites : steadyRecents;
    return { ...has, groupKey, query, channels, isLoading: false, channelIds: idsOf(channels) };
  }
  const { value = NONE, isLoading, hasValue } = query ? found : ofGroup;
  const isUndecided = !query && groupKey === undefined && start.isLoading;
  // A reload that still has a value does not count as loading, so the channels stay on screen
  // meanwhile.
  const isFirstLoad = (isLoading && !hasValue) || !index || isUndecided;
  return { ...has, groupKey, query, channels: value, isLoading: isFirstLoad };
}
