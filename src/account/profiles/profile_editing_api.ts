/*
 * Sends new, changed and deleted profiles to the backend, and the removal of a PIN. bodyOf and
 * pathOf build the requests, and readProfile turns each answer that carries a profile into a
 * Profile. Nothing is kept here, so callers have to bring the profile list up to date themselves.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { EmptyIdentifierError } from '../../core/errors/value_validation_errors.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type Profile, readProfile } from './profile.ts';
import type { ProfileName, ProfilePin } from './profile_values.ts';

export interface ProfileEdit {
  readonly name: ProfileName;
  readonly avatarKey: string;
  /** Without it the profile keeps the one it has, if any. */
  readonly pin?: ProfilePin;
}

const PROFILES = '/v1/me/profiles';

/** Makes and changes the profiles of the account. */
export class ProfileEditingApi {
  constructor(private readonly client: ApiClient) {}

  async createProfile(edit: ProfileEdit): Promise<Profile> {
    const options = { authenticated: true };
    return readProfile(await this.client.postJson(PROFILES, bodyOf(edit), options));
  }

  async updateProfile(profileId: string, edit: ProfileEdit): Promise<Profile> {
    return readProfile(await this.client.patchJson(pathOf(profileId), bodyOf(edit)));
  }

  /** Asks for the account's password: who forgot the PIN can't tell it. */
  async removeProfilePin(profileId: string, accountPassword: string): Promise<Profile> {
    const path = `${pathOf(profileId)}/remove-pin`;
    const body = { account_password: accountPassword };
    return readProfile(await this.client.postJson(path, body, { authenticated: true }));
  }

  /**
   * Not async, so a blank id throws at the call itself, while the async methods reject their
   * promise.
   */
  deleteProfile(profileId: string): Promise<void> {
    return this.client.deleteNoResult(pathOf(profileId));
  }
}

export const profileEditingApiProvider = provider(
  (ref) => new ProfileEditingApi(ref.watch(apiClientProvider)),
);

/**
 * Spreading an empty string or undefined adds no member, so a blank avatar key or a missing PIN is
 * left out and not sent as empty. The key ' fox ' without a PIN gives only the name and avatar_key
 * 'fox'.
 */
function bodyOf({ name, avatarKey, pin }: ProfileEdit): JsonObject {
  const avatar = avatarKey.trim();
  return {
    name: name.value,
    ...(avatar && { avatar_key: avatar }),
    ...(pin && { pin: pin.value }),
  };
}

/**
 * A blank id would lead to the path of the whole collection, so it is refused before a request is
 * made. Encoding keeps an id within its segment: 'a/b' becomes 'a%2Fb'.
 */
function pathOf(profileId: string): string {
  if (profileId.trim() === '') throw new EmptyIdentifierError('profile id');
  return `${PROFILES}/${encodeURIComponent(profileId)}`;
}
