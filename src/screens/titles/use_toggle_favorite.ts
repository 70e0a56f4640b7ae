import { useCallback } from 'react';
import { snapshotOfItem } from '../../catalog/tmdb/title_snapshot.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProviders } from '../../platform/providers/react.tsx';
import { useIsTvLayout } from '../../tv_focus/tv_layout.ts';
import type { FavoriteKey } from '../../watch_state/favorite_record.ts';
import { isFavoriteProvider, toggleFavorite } from '../../watch_state/toggle_favorite.ts';

export function favoriteKeyOf({ key, provider, mediaType }: TmdbListItem): FavoriteKey {
  return { provider, mediaType, contentId: key };
}

/** Does what the button says, and nothing while nobody knows what that is. Guests hear how to have favourites. */
export function useToggleFavorite(): (title: TmdbListItem) => void {
  const providers = useProviders();
  const promptSignInForFavorites = usePromptSignInForFavorites();
  return useCallback(
    (title) => {
      const key = favoriteKeyOf(title);
      if (!providers.read(isSignedInProvider)) promptSignInForFavorites();
      else if (providers.read(isFavoriteProvider(key)) !== undefined) {
        const toggling = toggleFavorite(providers, key, snapshotOfItem(title));
        reportFailureUnawaited(toggling, 'toggle_favorite');
      }
    },
    [providers, promptSignInForFavorites],
  );
}

function usePromptSignInForFavorites(): () => void {
  const { titles, onboarding } = useTexts();
  const isTv = useIsTvLayout();
  const providers = useProviders();
  const router = useRouter();
  const showAppSnackBar = useAppSnackBar();
  return useCallback(() => {
    if (isTv) {
      const notices = providers.read(appNotificationsProvider.notifier);
      notices.show({ id: 'favorites', kind: 'info', title: titles.signInForFavorites });
    } else {
      showAppSnackBar(titles.signInForFavorites, {
        actionLabel: onboarding.logIn,
        onAction: () => void router.push('/settings/account'),
      });
    }
  }, [titles, onboarding, isTv, providers, router, showAppSnackBar]);
}
