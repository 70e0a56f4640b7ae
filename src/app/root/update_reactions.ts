/*
 * Ties the update controller to the rest of the app with two listeners. One starts the
 * installation when an update is required; the other turns the phase of an installation into a
 * notice. They meet only in the controller's state, so a notice also appears for an update that
 * was started elsewhere.
 */
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { provider } from '../../platform/providers/providers.ts';
import { appUpdateControllerProvider } from '../../updates/app_update_controller.ts';
import { requiredUpdateProvider } from './boot/required_update.ts';

const SHOWN_MS = 8000;

/** Starts an update that leaves no choice, once for each build, and tells how any of them ended. */
export const updateReactionsProvider = provider<void>((ref) => {
  let lastRequiredUpdateBuild: number | undefined;
  ref.listen(
    requiredUpdateProvider,
    (required) => {
      const build = required?.manifest?.build;
      // Only the last build is remembered: 2, 2, 3 starts two updates. A requirement that goes
      // away leaves the number as it is, so the same build does not start again when it returns,
      // nor after a failure.
      if (build === undefined || build === lastRequiredUpdateBuild) return;
      lastRequiredUpdateBuild = build;
      void ref.read(appUpdateControllerProvider.notifier).startUpdate();
    },
    { immediate: true },
  );
  // Picks out the phase, so that other changes to the controller's state do not show a notice
  // again.
  ref.listenTo(
    appUpdateControllerProvider,
    ({ value }) => value?.installation.phase,
    (phase) => {
      const notices = ref.read(appNotificationsProvider.notifier);
      if (phase === 'failed') {
        notices.show({
          id: 'app-update-failed',
          kind: 'error',
          durationMs: SHOWN_MS,
          titleBuilder: ({ updates }) => updates.failed,
          messageBuilder: ({ updates }) => updates.failedMessage,
        });
      }
      if (phase === 'waitingUserAction') {
        notices.show({
          id: 'app-update-ready',
          kind: 'success',
          durationMs: SHOWN_MS,
          titleBuilder: ({ updates }) => updates.handedOver,
          messageBuilder: ({ updates }) => updates.goOnOutside,
        });
      }
    },
  );
});
