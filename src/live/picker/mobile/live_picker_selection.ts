import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { Notifier, notifierProvider, sameValue } from '../../../platform/providers/providers.ts';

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
