/*
 * Asks the host whether the preferences or the secrets were damaged and queues a long warning for
 * each that was. The provider has no value: building it starts the asynchronous work, and a
 * rejection goes to the failure reporter.
 */
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { provider, type Ref } from '../../platform/providers/providers.ts';

const SHOWN_MS = 20_000;

/** Tells people which of their data could not be read at the start, and what to do. */
export const damageNoticeProvider = provider<void>((ref) => {
  reportFailureUnawaited(tellDamage(ref), 'damage_notice');
});

async function tellDamage(ref: Ref): Promise<void> {
  const { preferences, secrets } = ref.read(hostProvider);
  const notices = ref.read(appNotificationsProvider.notifier);
  const look = { kind: 'warning', durationMs: SHOWN_MS } as const;
  // Asking also clears the damage, so a second run shows nothing. The questions are awaited in
  // turn: with both damaged the settings come first, and a failure here skips the passwords.
  if (await preferences.takeDamage()) {
    notices.show({
      ...look,
      id: 'settings-damaged',
      titleBuilder: ({ activity }) => activity.settingsDamaged,
      messageBuilder: ({ activity }) => activity.settingsDamagedMessage,
    });
  }
  if (await secrets.takeDamage()) {
    notices.show({
      ...look,
      id: 'passwords-damaged',
      titleBuilder: ({ activity }) => activity.passwordsDamaged,
      messageBuilder: ({ activity }) => activity.passwordsDamagedMessage,
    });
  }
}
