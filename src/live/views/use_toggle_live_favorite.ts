/*
 * Gives the star a function that toggles a favourite for people who are signed in and prompts
 * guests to sign in. It resolves to true after a successful toggle and to false for a guest, and
 * it rejects when the toggle fails.
 */
import { useCallback } from 'react';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useErrorSnackBar } from '../../orvy_design/pages/use_error_snack_bar.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { usePromptSignInForFavorites } from '../../watch_state/use_prompt_sign_in_for_favorites.ts';
import { toggleLiveChannelFavorite } from '../channels/toggle_live_channel_favorite.ts';

/** For the star beside a channel: answers whether it changed anything. Guests hear how to have favourites. */
export function useToggleLiveFavorite(): (channel: LiveChannel) => Promise<boolean> {
  const providers = useProviders();
  const promptSignInForFavorites = usePromptSignInForFavorites();
  const showErrorSnackBar = useErrorSnackBar();
  return useCallback(
    async (channel) => {
      // Read at the moment of the press, so a sign-in since the last render already counts.
      const isSignedIn = providers.read(isSignedInProvider);
      if (!isSignedIn) {
        promptSignInForFavorites();
        return false;
      }
      const toggling = toggleLiveChannelFavorite(providers, channel);
      // This handler only shows the error. The await below still rejects with it, so the caller
      // learns of the failure as well and does not take it for a change.
      toggling.catch(showErrorSnackBar);
      await toggling;
      return true;
    },
    [providers, promptSignInForFavorites, showErrorSnackBar],
  );
}
