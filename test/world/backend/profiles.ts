/*
 * Registers the routes by which a device reads its account, selects a profile and then works with
 * that profile. Select stores the profile on the device's session, and the routes under
 * /v1/profile answer 409 until that has happened. What they tell comes from the account and its
 * records, the profile documents and pages being built in profile_data.ts.
 */
import type { StandInServer } from '../stand_in_server.ts';
import { profileJson } from './account.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import type { BackendManner } from './manner.ts';
import { changeSettings, profileDocument, profilePage } from './profile_data.ts';
import type { BackendSessions } from './sessions.ts';

/**
 * Serves twice: as the route, and to cut the id out of the path.
 */
const SELECT = /^\/v1\/me\/profiles\/([^/]+)\/select$/;

/** The account with its profiles, and what belongs to the profile that a device has selected. */
export function serveProfiles(
  server: StandInServer,
  sessions: BackendSessions,
  manner: BackendManner,
): void {
  server
    .serve(
      '/v1/me/bootstrap',
      sessions.guard((_, { account }) =>
        jsonAnswer(
          manner.word({
            user: account.user,
            profiles: account.profiles.map(profileJson),
            account_settings: account.settings,
            sources: account.records.existing('', 'source').map((source) => ({
              ...source.data,
              ...source.identity,
              updated_at: source.updatedAt,
            })),
            simkl_connected: account.simkl !== undefined,
          }),
        ),
      ),
    )
    .serve(
      SELECT,
      sessions.guard((request, session) => {
        // Decoding comes after the match, so an encoded slash stays within its segment: a%2Fb
        // gives the id a/b.
        const id = decodeURIComponent(SELECT.exec(request.path)?.[1] ?? '');
        const profile = session.account.profiles.find((one) => one.id === id);
        if (!profile) return refusal(404, 'PROFILE_NOT_FOUND', 'No such profile');
        if (profile.pin !== undefined && bodyOf(request).pin !== profile.pin) {
          // A client would answer 401 with new tokens.
          return refusal(403, 'UNAUTHENTICATED', 'Wrong PIN');
        }
        // This lasts because guard hands over the stored session itself; guardProfile hands over a
        // copy, on which the assignment would be lost.
        session.profile = profile;
        profile.lastSelectedAt = new Date().toISOString();
        return jsonAnswer(profileDocument(session.account.records, profile, manner));
      }),
    )
    .serve(
      '/v1/profile/bootstrap',
      sessions.guardProfile((_, { account, profile }) =>
        jsonAnswer(profileDocument(account.records, profile, manner)),
      ),
    )
    .serve(
      '/v1/profile/settings',
      sessions.guardProfile((request, { account, profile }) => {
        // The body replaces all settings at once, so a listed setting that it leaves out is
        // recorded as deleted if it was known.
        changeSettings(account.records, profile, bodyOf(request));
        return jsonAnswer(profile.settings);
      }),
    );
  for (const [path, kind] of [
    ['/v1/profile/favorites', 'favorite'],
    ['/v1/profile/progress', 'progress'],
  ] as const) {
    server.serve(
      path,
      sessions.guardProfile((request, { account, profile }) =>
        jsonAnswer(profilePage(account.records, profile, kind, request, manner)),
      ),
    );
  }
}
