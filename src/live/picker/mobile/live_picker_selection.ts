import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import {
  asyncProvider,
  Notifier,
  notifierProvider,
  sameValue,
} from '../../../platform/providers/providers.ts';
import { favoriteLiveChannelsProvider } from '../../channels/favorite_live_channels.ts';

interface LivePickerSelection {
  readonly groupKey?: string;
  readonly searchText: string;
}

/** What people chose to see in the list of channels. It outlives the list, but not who watches. */
export class LivePickerSelectionNotifier extends Notifier<LivePickerSelection> {
  build(): LivePickerSelection {
    this.ref.watch(selectedProfileIdProvider);
    return { searchText: '' };
  }

  chooseGroup(groupKey: string): void {
    this.state = { groupKey, searchText: '' };
  }

  search(searchText: string): void {
    this.state = { ...this.state, searchText };
  }
}

export const livePickerSelectionProvider = notifierProvider<
  LivePickerSelection,
  LivePickerSelectionNotifier
>(LivePickerSelectionNotifier, { equals: sameValue });

/** Whether there were any when the list was first seen: the first star leads nobody away from where they are. */
export const hadFavoriteChannelsProvider = asyncProvider(async (ref) => {
  ref.watch(selectedProfileIdProvider);
  const favorites = await ref.read(favoriteLiveChannelsProvider.future);
  return favorites.length > 0;
});
