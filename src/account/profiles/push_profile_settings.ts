import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { provider } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import type { ProfileSettings } from './remote_profile_settings.ts';
import { remoteSettingsApiProvider } from './remote_settings_api.ts';

/** Sends settings to the backend's copy of the active profile, when there is one. Nobody waits for it. */
export type PushProfileSettings = (settings: ProfileSettings) => void;

interface Waiting {
  readonly profileId: string;
  readonly settings: ProfileSettings;
}

export const pushProfileSettingsProvider = provider<PushProfileSettings>((ref) => {
  let waiting: Waiting | undefined;
  let isSending = false;

  /** One at a time, or an older state could arrive last. */
  async function sendWaiting(): Promise<void> {
    isSending = true;
    while (waiting) {
      const { profileId, settings } = waiting;
      waiting = undefined;
      // The backend takes them for the profile that it serves; the outbox brings what is left out here.
      const isInUse = ref.read(selectedProfileIdProvider) === profileId;
      if (!isInUse || !ref.read(confirmedProfileProvider).is(profileId)) continue;
      try {
        await ref.read(remoteSettingsApiProvider).patchProfileSettings(settings);
      } catch (error) {
        console.warn('[Orvy] Remote settings sync failed (local kept):', error);
      }
    }
    isSending = false;
  }

  return (settings) => {
    const profileId = ref.read(selectedProfileIdProvider);
    if (profileId === undefined) return;
    waiting = { profileId, settings };
    if (!isSending) void sendWaiting();
  };
});
