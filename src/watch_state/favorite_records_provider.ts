import { isSignedInProvider } from '../core/session/is_signed_in.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { streamProvider } from '../platform/providers/providers.ts';
import type { FavoriteRecord } from './favorite_record.ts';
import { favoritesRepositoryProvider } from './favorites_repository.ts';

/** The favourites of the profile in use, after each change anew. Without a profile there are none. */
export const favoriteRecordsProvider = streamProvider<readonly FavoriteRecord[]>(
  async (ref, emit) => {
    const profileId = ref.watch(selectedProfileIdProvider);
    if (ref.watch(isSignedInProvider) && profileId) {
      const favorites = ref.watch(favoritesRepositoryProvider);
      ref.onDispose(favorites.changes.listen(emit));
      await favorites.emitChanged();
    } else {
      emit([]);
    }
  },
);
