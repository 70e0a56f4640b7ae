/*
 * Turns a press on a favourite button into a change of the stored favourites. A guest is prompted
 * to sign in instead, and a press is ignored while the present state is unknown. The change isn't
 * awaited: its failure is both shown to the user and reported.
 */
import { useCallback } from 'react';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useErrorSnackBar } from '../../orvy_design/pages/use_error_snack_bar.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import type { FavoriteKey } from '../../watch_state/favorite_record.ts';
import { isFavoriteProvider, toggleFavorite } from '../../watch_state/toggle_favorite.ts';
import { usePromptSignInForFavorites } from '../../watch_state/use_prompt_sign_in_for_favorites.ts';

/**
 * Reading the state and changing it must use the same key, so both get it here. The film
 * 'movie:603' of 'tmdb' becomes that provider, 'movie' and the contentId 'movie:603'.
 */
export function favoriteKeyOf({ key, provider, mediaType }: TmdbListItem): FavoriteKey {
  return { provider, mediaType, contentId: key };
}

/** Does what the button says, and nothing while nobody knows what that is. Guests hear how to have favourites. */
export function useToggleFavorite(): (title: TmdbListItem) => void {
  const providers = useProviders();
  const promptSignInForFavorites = usePromptSignInForFavorites();
  const showErrorSnackBar = useErrorSnackBar();
  return useCallback(
    (title) => {
      const key = favoriteKeyOf(title);
      if (!providers.read(isSignedInProvider)) promptSignInForFavorites();
      else if (providers.read(isFavoriteProvider(key)) !== undefined) {
        // The snapshot goes along because the key alone holds no name or picture to show.
        const toggling = toggleFavorite(providers, key, snapshotOfItem(title));
        // Both handlers hang on the same promise, so showing the error doesn't keep it from being
        // reported.
        toggling.catch(showErrorSnackBar);
        reportFailureUnawaited(toggling, 'toggle_favorite');
      }
    },
    [providers, promptSignInForFavorites, showErrorSnackBar],
  );
}
