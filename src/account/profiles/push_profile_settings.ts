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
      const api = ref.read(remoteSettingsApiProvider);
      try {
        // The outbox brings what is left out here.
        await ref
          .read(confirmedProfileProvider)
          .send(profileId, (signal) => api.patchProfileSettings(settings, signal));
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
