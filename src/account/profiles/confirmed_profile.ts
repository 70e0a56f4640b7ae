import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { unlessAborted } from '../../core/environment/unless_aborted.ts';
import { isJsonObject, type JsonObject, textMember } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import type { Profile } from './profile.ts';
import { type ProfilesApi, profilesApiProvider, type SelectOptions } from './profiles_api.ts';

/**
 * Which profile the backend takes this device's requests for: only the select request names one. It
 * may be another than the selected one, and then nothing of either may be sent or fetched.
 *
 * Requests may overtake each other, and the backend may follow one for which nobody waits any more. So
 * none is broken off, a choice counts only if no older one is still on its way, and what belongs to a
 * profile arrives before the next one is chosen.
 */
export class ConfirmedProfile {
  /** Profiles that the backend doesn't open. */
  readonly refusedProfiles = new Broadcast<string>();
  /** A choice has its answer, and nobody waited for it any more. */
  readonly lateAnswers = new Broadcast();
  private profileId?: string;
  /** The same while it is in doubt. */
  private lastAcceptedId?: string;
  private lastRequest = 0;
  /** That of the newest choice; none after a profile was closed. */
  private lastChoice = 0;
  /** The profiles that were chosen and have no answer yet, by request. */
  private readonly choices = new Map<number, string>();
  /** What was sent for a profile and has no answer. */
  private readonly writes = new Map<Promise<unknown>, string>();
  private life = new AbortController();
  /** By profile. They are nowhere but here. */
  private readonly acceptedPins = new Map<string, string>();
  /** Why a profile is left alone until somebody enters its PIN: more tries would look like guessing. */
  private readonly refusals = new Map<string, OrvyApiException>();

  constructor(private readonly api: ProfilesApi) {}

  is(profileId: string): boolean {
    return this.profileId === profileId;
  }

  /** Has the backend select a profile, and answers the profile's data. The signal only ends the waiting. */
  async select(profileId: string, { pin, signal }: SelectOptions = {}): Promise<JsonObject> {
    this.doubt();
    const request = this.lastRequest;
    this.lastChoice = request;
    const answer = this.choose(profileId, request, pin);
    try {
      return await unlessAborted(answer, signal);
    } catch (error) {
      const tell = (): void => this.lateAnswers.send();
      if (signal?.aborted) void answer.then(tell, tell);
      throw error;
    }
  }

  /**
   * Selects the profile once more unless that is certain. To be awaited before each sync cycle. False while an
   * older choice may still come after this one.
   */
  async ensure(profileId: string, signal?: AbortSignal): Promise<boolean> {
    if (this.is(profileId)) return true;
    const refusal = this.refusals.get(profileId);
    if (refusal) throw refusal;
    await this.select(profileId, { pin: this.pinOf(profileId), signal });
    return this.is(profileId);
  }

  /** Sends what belongs to a profile, if the backend takes it for that one. The signal only ends the waiting. */
  async send<Answer>(
    profileId: string,
    request: (life: AbortSignal) => Promise<Answer>,
    signal?: AbortSignal,
  ): Promise<Answer> {
    signal?.throwIfAborted();
    if (!this.is(profileId)) throw unansweredChoice();
    const answer = request(this.life.signal);
    this.writes.set(answer, profileId);
    const forget = (): void => void this.writes.delete(answer);
    answer.then(forget, forget);
    return unlessAborted(answer, signal);
  }

  /** Whether another profile can't be left yet. */
  isAwaitingWrites(profileId: string): boolean {
    return this.writesOfOthers(profileId).length > 0;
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

  /** For a new session: whatever is on its way belongs to the last one. */
  breakOff(): void {
    this.life.abort();
    this.life = new AbortController();
    this.choices.clear();
    this.writes.clear();
  }

  /** For a profile that closes. */
  forget(): void {
    this.doubt();
    this.lastChoice = 0;
    this.forgetAccepted();
    this.acceptedPins.clear();
    this.refusals.clear();
  }

  private async choose(profileId: string, request: number, pin?: string): Promise<JsonObject> {
    await Promise.all(this.writesOfOthers(profileId));
    if (request !== this.lastChoice) throw new Error('Another profile was chosen meanwhile.');
    const isCertain = [...this.choices.values()].every((id) => id === profileId);
    this.choices.set(request, profileId);
    try {
      const { signal } = this.life;
      const document = await this.api.selectProfile(profileId, { pin, signal });
      requireProfile(document, profileId);
      if (request === this.lastChoice) {
        this.refusals.delete(profileId);
        if (pin) this.acceptedPins.set(profileId, pin);
      }
      if (request === this.lastRequest) {
        this.lastAcceptedId = profileId;
        if (isCertain) this.profileId = profileId;
      }
      return document;
    } catch (error) {
      if (isProfileRefusal(error) && request === this.lastRequest) {
        this.learnRefusal(profileId, error, pin);
      }
      throw error;
    } finally {
      this.choices.delete(request);
    }
  }

  private writesOfOthers(profileId: string): Promise<unknown>[] {
    return [...this.writes].flatMap(([answer, id]) =>
      id === profileId ? [] : [answer.catch(() => undefined)],
    );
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

/** For what can't be asked yet: the backend may take it for another profile. Later it can. */
export function unansweredChoice(): Error {
  return new DOMException('No answer yet to the choice of a profile', 'TimeoutError');
}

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
