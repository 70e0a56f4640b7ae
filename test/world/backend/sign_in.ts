/*
 * Registers the routes for signing in and up, for changing or resetting a password, for confirming
 * an address and for deleting an account. Login and registration both end in signInAnswer, which
 * starts a session and hands out its tokens. Whoever has no session is found by the address in the
 * body, while guarded routes take the account from the session.
 */
import type { Answer, StandInServer } from '../stand_in_server.ts';
import type { BackendAccount } from './account.ts';
import type { BackendAccounts } from './accounts.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import type { BackendSessions, DeviceNames } from './sessions.ts';

const RESET = 'Your new password';
const VERIFICATION = 'Confirm your address';

/** Signing in and up, and what people do with their password and address. */
export function serveSignIn(
  server: StandInServer,
  accounts: BackendAccounts,
  sessions: BackendSessions,
): void {
  /** For somebody signed in: 401 would have the client renew its tokens. */
  const wrongPassword = refusal(403, 'UNAUTHENTICATED', 'Wrong password');
  // One answer for an unknown address and for a wrong code, so it doesn't tell which of the two it
  // was.
  const wrongCode = refusal(422, 'VALIDATION_ERROR', 'Wrong code');

  server
    .serve('/v1/auth/login', (request) => {
      const { email, password } = bodyOf(request);
      const account = accounts.find(email);
      // The second test matters when both the address is unknown and the password is left out:
      // undefined equals undefined, and the first test alone would let the request through.
      if (account?.password !== password || !account) {
        return refusal(401, 'UNAUTHENTICATED', 'Wrong address or password');
      }
      return signInAnswer(sessions, account, bodyOf(request));
    })
    .serve('/v1/auth/register', (request) => {
      const { email, password } = bodyOf(request);
      if (accounts.find(email)) return refusal(409, 'CONFLICT', 'This address has an account');
      const account = accounts.register(String(email), String(password));
      return signInAnswer(sessions, account, bodyOf(request));
    })
    .serve('/v1/auth/password/forgot', (request) => {
      const { email } = bodyOf(request);
      // Nobody learns here who has an account.
      if (accounts.find(email)) accounts.sendCode(String(email), RESET);
      // The same answer whether or not a code was sent.
      return { status: 204 };
    })
    .serve('/v1/auth/password/reset', (request) => {
      const { email, code, new_password: password } = bodyOf(request);
      const account = accounts.find(email);
      // The code is taken only once the account is found, and under the same text with which the
      // forgot route sent it.
      if (!account || !accounts.takeCode(String(email), RESET, code)) return wrongCode;
      account.password = String(password);
      return { status: 204 };
    })
    .serve(
      '/v1/auth/password/change',
      sessions.guard((request, { account }) => {
        const { current_password: current, new_password: next } = bodyOf(request);
        if (current !== account.password) return wrongPassword;
        account.password = String(next);
        return { status: 204 };
      }),
    )
    .serve(
      '/v1/auth/email-verification/send',
      sessions.guard((_, { account }) => {
        // The address comes from the account, so a device can't have a code sent elsewhere.
        accounts.sendCode(account.user.email, VERIFICATION);
        return { status: 204 };
      }),
    )
    .serve('/v1/auth/email-verification/confirm', (request) => {
      const { email, code } = bodyOf(request);
      const account = accounts.find(email);
      if (!account || !accounts.takeCode(String(email), VERIFICATION, code)) return wrongCode;
      account.user.email_verified = true;
      return jsonAnswer(account.user);
    })
    .serve(
      '/v1/auth/account/delete',
      sessions.guard((request, { account }) => {
        if (bodyOf(request).password !== account.password) return wrongPassword;
        accounts.remove(account);
        // This still finds the sessions after the removal, because they hold the account object
        // themselves. The list is a new array, so ending sessions while going through it skips
        // none.
        for (const session of sessions.of(account)) sessions.end(session);
        return { status: 204 };
      }),
    );
}

/** What a device gets that is let in. */
export function signInAnswer(
  sessions: BackendSessions,
  account: BackendAccount,
  device: DeviceNames,
): Answer {
  // Starting ends an older session of this account with the same device id, so a device that signs
  // in again isn't listed twice.
  const tokens = sessions.start(account, device);
  return jsonAnswer({ status: 'approved', user: account.user, tokens });
}
