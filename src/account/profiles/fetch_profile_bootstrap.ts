/*
 * Opens a profile on the backend, or reads the one in use anew, and turns either answer into a
 * session. Both ways note the time before they ask and end in readWhole, which fetches further
 * pages only while the backend is certain to be on this profile.
 */
import { clockProvider } from '../../core/environment/clock.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider, requireProfile, unansweredChoice } from './confirmed_profile.ts';
import { profileListProvider } from './profile_list.ts';
import { profilesApiProvider, type SelectOptions, withoutHalfLists } from './profiles_api.ts';
import { type ProfileSession, readProfileSession } from './read_profile_session.ts';

/** Has the backend open a profile, and answers all that it has of it. */
export async function selectRemoteProfile(
  providers: Reader,
  profileId: string,
  options: SelectOptions,
): Promise<ProfileSession> {
  // Taken before the request: the data may be as old as that, and a later time would make it look
  // fresher.
  const loadedAt = providers.read(clockProvider)();
  const document = await providers.read(confirmedProfileProvider).select(profileId, options);
  return readWhole(providers, { profileId, loadedAt, document, signal: options.signal });
}

/** The same for the profile in use, as it is now. */
export async function fetchProfileBootstrap(
  providers: Reader,
  profileId: string,
  signal?: AbortSignal,
): Promise<ProfileSession> {
  const confirmed = providers.read(confirmedProfileProvider);
  const loadedAt = providers.read(clockProvider)();
  // False while an older choice may still take effect; the data fetched next could then be another
  // profile's.
  if (!(await confirmed.ensure(profileId, signal))) throw unansweredChoice();
  try {
    const document = await providers.read(profilesApiProvider).fetchData(signal);
    requireProfile(document, profileId);
    return await readWhole(providers, { profileId, loadedAt, document, signal });
  } catch (error) {
    // After a failure, an abort included, the next call to ensure selects the profile again.
    confirmed.doubt();
    throw error;
  }
}

interface ProfileAnswer {
  readonly profileId: string;
  readonly loadedAt: Date;
  readonly document: JsonObject;
  readonly signal?: AbortSignal;
}

async function readWhole(
  providers: Reader,
  { profileId, loadedAt, document, signal }: ProfileAnswer,
): Promise<ProfileSession> {
  const session = readProfileSession(document, loadedAt);
  // Further pages name no profile, and could be another one's. Then the next sync brings them.
  const whole = providers.read(confirmedProfileProvider).is(profileId)
    ? await providers.read(profilesApiProvider).completeProfileLists(session, document, signal)
    : withoutHalfLists(session, document);
  // An answer without an id takes the profile from the account's list, or, if it isn't there
  // either, just gets the requested id.
  if (whole.profile.id !== '') return whole;
  const known = providers.read(profileListProvider).find(({ id }) => id === profileId);
  return { ...whole, profile: known ?? { ...whole.profile, id: profileId } };
}
