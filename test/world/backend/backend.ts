/*
 * Assembles the backend that tests run the app against, on a server that is handed in. The
 * accounts, sessions and manner are made first and then shared by the groups of routes, so what
 * one request changes is there for the next. The partner that comes back holds these same objects,
 * through which a test can look at the state or change it while the server runs.
 */
import type { StandInServer } from '../stand_in_server.ts';
import type { BackendAccount } from './account.ts';
import { BackendAccounts } from './accounts.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import { DeviceSignIns } from './device_sign_in.ts';
import { serveProfileEditing } from './edit_profiles.ts';
import { serveEvents } from './events.ts';
import { serveLeases } from './leases.ts';
import { BackendManner } from './manner.ts';
import { servePeoplePages } from './people_pages.ts';
import { serveProfiles } from './profiles.ts';
import { BackendSessions } from './sessions.ts';
import { serveSignIn } from './sign_in.ts';
import { SimklLinks } from './simkl.ts';
import { BackendSync } from './sync.ts';
import { BackendUpdates } from './updates.ts';

export interface BackendPartner {
  readonly server: StandInServer;
  /** What `--backend` takes. */
  readonly url: string;
  readonly sessions: BackendSessions;
  readonly accounts: BackendAccounts;
  /** Anna's: whoever signs in without a name is she. */
  readonly account: BackendAccount;
  /** TVs that wait to be let in. */
  readonly deviceSignIns: DeviceSignIns;
  readonly simklLinks: SimklLinks;
  /**
   * The Simkl links, the profiles and the sync hold this same object; the other routes set up here
   * are not given it.
   */
  readonly manner: BackendManner;
  readonly sync: BackendSync;
  readonly updates: BackendUpdates;
}

/**
 * The remove-pin route compares account_password with this as well, since it is stored as the
 * password of the account.
 */
export const ANNAS_PASSWORD = 'correct horse';

/** The backend of the app. */
export function startBackend(server: StandInServer): BackendPartner {
  const accounts = new BackendAccounts();
  // Has to come before the sessions, which are built around this account. As the first one added
  // it gets the id user-1.
  const account = addAnna(accounts);
  const sessions = new BackendSessions(account);
  const manner = new BackendManner();
  server
    .serve('/v1/auth/refresh', (request) => {
      // This route stands outside the guard: the refresh token in the body is what names the
      // session.
      const renewed = sessions.renew(bodyOf(request).refresh_token);
      if (!renewed) return refusal(401, 'INVALID_REFRESH_TOKEN', 'This session has ended');
      return jsonAnswer({ user: renewed.session.account.user, tokens: renewed.tokens });
    })
    .serve(
      '/v1/auth/logout',
      sessions.guard((_, session) => {
        sessions.end(session);
        return { status: 204 };
      }),
    )
    .serve('/v1/me/legal-acceptance', sessions.guard({ status: 204 }));
  serveSignIn(server, accounts, sessions);
  const deviceSignIns = new DeviceSignIns(sessions);
  deviceSignIns.serveOn(server);
  const simklLinks = new SimklLinks(sessions, manner);
  simklLinks.serveOn(server);
  // Needs the two objects made above, because its pages must settle the very attempts that the
  // routes of the devices hold.
  servePeoplePages(server, accounts, deviceSignIns, simklLinks);
  serveProfiles(server, sessions, manner);
  serveProfileEditing(server, sessions);
  serveEvents(server, sessions);
  serveLeases(server, sessions);
  const sync = new BackendSync(sessions, manner);
  sync.serveOn(server);
  const updates = new BackendUpdates(server);
  const partner = { server, url: server.origin, sessions, accounts, account, manner, sync };
  return { ...partner, deviceSignIns, simklLinks, updates };
}

function addAnna(accounts: BackendAccounts): BackendAccount {
  const account = accounts.add('anna@mail.example', ANNAS_PASSWORD);
  // The first profile of an account becomes its default, so the order matters: Anna's is the
  // default one. Paula's is the only one with a PIN and is therefore told as protected.
  account.addProfile('anna', 'Anna');
  account.addProfile('ben', 'Ben');
  account.addProfile('paula', 'Paula', '1234');
  return account;
}
