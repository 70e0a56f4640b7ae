import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { provider } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { type ProfileSettings, RemoteProfileSettings } from './remote_profile_settings.ts';
import { remoteSettingsApiProvider } from './remote_settings_api.ts';

/**
 * Sends what was changed to the backend's copy of the active profile, when there is one. Nobody waits
 * for it. What isn't named stays there: another device may have changed it.
 */
export type PushProfileSettings = (changes: Partial<ProfileSettings>) => void;

interface Waiting {
  readonly profileId: string;
  readonly changes: Partial<ProfileSettings>;
}

export const pushProfileSettingsProvider = provider<PushProfileSettings>((ref) => {
  let waiting: Waiting | undefined;
  let isSending = false;

  /** One at a time, or an older state could arrive last. */
  async function sendWaiting(): Promise<void> {
    isSending = true;
    while (waiting) {
      const { profileId, changes } = waiting;
      waiting = undefined;
      const api = ref.read(remoteSettingsApiProvider);
      try {
        // The outbox brings what is left out here.
        await ref
          .read(confirmedProfileProvider)
          .send(profileId, (signal) => api.patchProfileSettings(changes, signal));
      } catch (error) {
        console.warn('[Orvy] Remote settings sync failed (local kept):', error);
      }
    }
    isSending = false;
  }

  return (changes) => {
    const profileId = ref.read(selectedProfileIdProvider);
    const isKept = Object.keys(RemoteProfileSettings.toJson(changes)).length > 0;
    if (profileId === undefined || !isKept) return;
    const earlier = waiting?.profileId === profileId ? waiting.changes : {};
    waiting = { profileId, changes: { ...earlier, ...changes } };
    if (!isSending) void sendWaiting();
  };
});
