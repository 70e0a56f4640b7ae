/*
 * Gives screens a narrow way to favourites: a toggle is handed straight to the repository, whose
 * promise comes back as it is, so a failure reaches the caller.
 */
import { provider } from '../platform/providers/providers.ts';
import type { FavoriteRecord } from './favorite_record.ts';
import { type FavoritesRepository, favoritesRepositoryProvider } from './favorites_repository.ts';

/** What screens may do with favourites. */
export class FavoritesStore {
  constructor(private readonly favorites: FavoritesRepository) {}

  toggle(record: FavoriteRecord): Promise<void> {
    return this.favorites.toggle(record);
  }
}

export const favoritesStoreProvider = provider(
  (ref) => new FavoritesStore(ref.watch(favoritesRepositoryProvider)),
);
