import { useCallback } from 'react';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { usePromptSignInForFavorites } from '../../watch_state/use_prompt_sign_in_for_favorites.ts';
import { toggleLiveChannelFavorite } from '../providers/toggle_live_channel_favorite.ts';

/** For the star beside a channel: answers whether it changed anything. Guests hear how to have favourites. */
export function useToggleLiveFavorite(): (channel: LiveChannel) => Promise<boolean> {
  const providers = useProviders();
  const promptSignInForFavorites = usePromptSignInForFavorites();
  return useCallback(
    async (channel) => {
      const isSignedIn = providers.read(isSignedInProvider);
      if (isSignedIn) await toggleLiveChannelFavorite(providers, channel);
      else promptSignInForFavorites();
      return isSignedIn;
    },
    [providers, promptSignInForFavorites],
  );
}
