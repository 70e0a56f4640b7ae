/*
 * Serves the changes to an account's settings and profiles. Every handler works on the live
 * account of its session, so other routes see the change at once. A changed profile is also put
 * into the records of the account, whose lastSeq the event streams watch, and so other devices
 * hear of it.
 */
import type { StandInServer } from '../stand_in_server.ts';
import { type BackendAccount, type BackendProfile, profileJson } from './account.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import type { BackendSession, BackendSessions } from './sessions.ts';

/**
 * Fits both /v1/me/profiles/ben and /v1/me/profiles/ben/remove-pin. The ending is not captured, so
 * the handler goes by the method alone.
 */
const PROFILE = /^\/v1\/me\/profiles\/([^/]+)(?:\/remove-pin)?$/;

/** Making, changing and deleting the profiles of an account, and its settings. */
export function serveProfileEditing(server: StandInServer, sessions: BackendSessions): void {
  const answerFor = ({ account }: BackendSession, profile: BackendProfile) => {
    tellOthers(account, profile.id, {});
    return jsonAnswer(profileJson(profile));
  };
  server
    .serve(
      '/v1/me/settings',
      sessions.guard((request, { account }) => {
        Object.assign(account.settings, bodyOf(request));
        return jsonAnswer(account.settings);
      }),
    )
    .serve(
      '/v1/me/profiles',
      sessions.guard((request, session) => {
        const { account } = session;
        // With lastSeq 7 and three profiles, user-1 gets the id user-1-7-3. The number of profiles
        // alone could come back after a deletion and give an id twice.
        const id = `${account.user.id}-${account.records.lastSeq}-${account.profiles.length}`;
        const profile = account.addProfile(id, '');
        Object.assign(profile, editsIn(bodyOf(request)));
        return answerFor(session, profile);
      }),
    )
    .serve(
      PROFILE,
      sessions.guard((request, session) => {
        const { account } = session;
        // The path is still encoded, so the id is decoded before it is compared.
        const id = decodeURIComponent(PROFILE.exec(request.path)?.[1] ?? '');
        const profile = account.profiles.find((each) => each.id === id);
        if (!profile) return refusal(404, 'NOT_FOUND', 'No such profile');
        if (request.method === 'PATCH') Object.assign(profile, editsIn(bodyOf(request)));
        if (request.method === 'POST') {
          if (bodyOf(request).account_password !== account.password) {
            return refusal(403, 'UNAUTHENTICATED', 'Wrong password');
          }
          // Undefined, not an empty text, is what profileJson takes for a profile without
          // protection.
          profile.pin = undefined;
        }
        // Edits and the removal of a PIN end here with the profile as it now is; only a deletion
        // goes on.
        if (request.method !== 'DELETE') return answerFor(session, profile);
        // Checked before anything is removed, so that an account keeps at least one profile.
        if (account.profiles.length === 1)
          return refusal(409, 'CONFLICT', 'The last profile stays');
        account.profiles.splice(account.profiles.indexOf(profile), 1);
        tellOthers(account, id);
        return { status: 204 };
      }),
    );
}

/**
 * Members that are absent or no text are left out, so Object.assign keeps what the profile had.
 * For example, a name "Mia" with a pin of 7 changes the name alone; spreading false adds nothing.
 */
function editsIn({ name, avatar_key, pin }: Readonly<Record<string, unknown>>) {
  return {
    ...(typeof name === 'string' && { name }),
    ...(typeof avatar_key === 'string' && { avatarKey: avatar_key }),
    ...(typeof pin === 'string' && { pin }),
  };
}

/** Without data the profile is gone. */
function tellOthers({ records }: BackendAccount, profileId: string, data?: {}): void {
  records.put('', { kind: 'profile', identity: { profile_id: profileId }, data });
}
