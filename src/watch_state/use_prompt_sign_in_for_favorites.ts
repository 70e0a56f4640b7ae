/*
 * Hands a component a callback that invites a guest to sign in. On TV it puts a notice in the
 * app's notification queue; on other layouts it shows a snack bar whose action opens the account
 * settings.
 */
import { useCallback } from 'react';
import { useHasBackend } from '../core/backend/use_has_backend.ts';
import { appNotificationsProvider } from '../core/notifications/app_notification_queue.ts';
import { useTexts } from '../core/texts/use_texts.ts';
import { useAppSnackBar } from '../orvy_design/notices/use_app_snack_bar.ts';
import { useRouter } from '../platform/navigator/use_page.ts';
import { useProviders } from '../platform/providers/react.tsx';
import { useIsTvLayout } from '../tv_focus/tv_layout.ts';

/** Tells a guest, who has no favourites, how to have some, if there is a way. */
export function usePromptSignInForFavorites(): () => void {
  const { titles, onboarding } = useTexts();
  const isTv = useIsTvLayout();
  const hasBackend = useHasBackend();
  const providers = useProviders();
  const router = useRouter();
  const showAppSnackBar = useAppSnackBar();
  return useCallback(() => {
    // Without a backend there is no account to log in to, so the call ends silently.
    if (!hasBackend) return;
    const message = titles.signInForFavorites;
    if (isTv) {
      // Read when the callback runs, not while rendering, so the queue is touched only when there
      // is something to say.
      const notices = providers.read(appNotificationsProvider.notifier);
      notices.show({ id: 'favorites', kind: 'info', title: message });
    } else {
      showAppSnackBar(message, {
        actionLabel: onboarding.logIn,
        onAction: () => void router.push('/settings/account'),
      });
    }
  }, [titles, onboarding, hasBackend, isTv, providers, router, showAppSnackBar]);
}
