import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { isJsonObject, type JsonObject, textMember } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import type { Profile } from './profile.ts';
import { type ProfilesApi, profilesApiProvider, type SelectOptions } from './profiles_api.ts';

/**
 * Which profile the backend takes this device's requests for: only the select request names one. It
 * may be another than the selected one, and then nothing of either may be sent or fetched.
 */
export class ConfirmedProfile {
  /** Profiles that the backend doesn't open. */
  readonly refusedProfiles = new Broadcast<string>();
  private profileId?: string;
  /** The same while it is in doubt. */
  private lastAcceptedId?: string;
  private lastRequest = 0;
  /** By profile. They are nowhere but here. */
  private readonly acceptedPins = new Map<string, string>();
  /** Why a profile is left alone until somebody enters its PIN: more tries would look like guessing. */
  private readonly refusals = new Map<string, OrvyApiException>();

  constructor(private readonly api: ProfilesApi) {}

  is(profileId: string): boolean {
    return this.profileId === profileId;
  }

  /** Has the backend select a profile, and answers the profile's data. */
  async select(profileId: string, { pin, signal }: SelectOptions = {}): Promise<JsonObject> {
    this.doubt();
    const request = this.lastRequest;
    const document = await this.api
      .selectProfile(profileId, { pin, signal })
      .catch((error: unknown) => {
        if (isProfileRefusal(error) && request === this.lastRequest) {
          this.learnRefusal(profileId, error, pin);
        }
        throw error;
      });
    requireProfile(document, profileId);
    this.refusals.delete(profileId);
    if (pin) this.acceptedPins.set(profileId, pin);
    if (request === this.lastRequest) {
      this.profileId = profileId;
      this.lastAcceptedId = profileId;
    }
    return document;
  }

  /** Selects the profile once more unless that is certain. To be awaited before each sync cycle. */
  async ensure(profileId: string, signal?: AbortSignal): Promise<void> {
    if (this.is(profileId)) return;
    const refusal = this.refusals.get(profileId);
    if (refusal) throw refusal;
    await this.select(profileId, { pin: this.pinOf(profileId), signal });
  }

  /** Whether only a PIN that somebody enters opens the profile again. */
  needsPin(profileId: string): boolean {
    return this.refusals.has(profileId);
  }

  /** Whether the backend has opened the profile, and no other one since. */
  hasAccepted(profileId: string): boolean {
    return this.lastAcceptedId === profileId;
  }

  /** For another profile that is opened from this device alone: whoever chose it may not know a PIN. */
  forgetAccepted(): void {
    this.lastAcceptedId = undefined;
  }

  /** For a list that the backend just sent: whoever has no PIN any more is let in again. */
  learnProfiles(profiles: readonly Profile[]): void {
    for (const { id, isProtected } of profiles) if (!isProtected) this.refusals.delete(id);
  }

  /** For one that was just set: whoever uses the profile is not asked for it. */
  learnPin(profileId: string, pin: string): void {
    this.acceptedPins.set(profileId, pin);
    this.refusals.delete(profileId);
  }

  /** The one that the backend accepted last. */
  pinOf(profileId: string): string | undefined {
    return this.acceptedPins.get(profileId);
  }

  /** The backend may have forgotten, or may be about to follow a request. */
  doubt(): void {
    this.lastRequest++;
    this.profileId = undefined;
  }

  /** For the end of a session. */
  forget(): void {
    this.doubt();
    this.forgetAccepted();
    this.acceptedPins.clear();
    this.refusals.clear();
  }

  private learnRefusal(profileId: string, error: OrvyApiException, pin?: string): void {
    // Another device changed the PIN, or set one. One that was just mistyped tells nothing of the last.
    if (!pin || pin === this.pinOf(profileId) || !this.hasAccepted(profileId)) {
      this.acceptedPins.delete(profileId);
      this.refusals.set(profileId, error);
    }
    this.refusedProfiles.send(profileId);
  }
}

export const confirmedProfileProvider = provider(
  (ref) => new ConfirmedProfile(ref.watch(profilesApiProvider)),
);

/** Whether the backend itself says that the profile doesn't open like this, or that it is gone. */
export function isProfileRefusal(error: unknown): error is OrvyApiException {
  if (!(error instanceof OrvyApiException)) return false;
  return error.isRefusal || (error.status === 404 && !error.isForeign);
}

/** Fails for the data of another profile. */
export function requireProfile({ profile }: JsonObject, profileId: string): void {
  const id = isJsonObject(profile) ? textMember(profile, 'id', '') : '';
  if (id !== '' && id !== profileId) throw new Error('The backend answers for another profile.');
}
