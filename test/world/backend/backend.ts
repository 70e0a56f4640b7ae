import type { StandInServer } from '../stand_in_server.ts';
import { BackendAccount } from './account.ts';
import { bodyOf, jsonAnswer, refusal } from './answers.ts';
import { serveLeases } from './leases.ts';
import { BackendManner } from './manner.ts';
import { serveProfiles } from './profiles.ts';
import { BackendSessions } from './sessions.ts';
import { BackendSync } from './sync.ts';

export interface BackendPartner {
  readonly server: StandInServer;
  /** What `--backend` takes. */
  readonly url: string;
  readonly sessions: BackendSessions;
  /** Anna's: whoever signs in without a name is she. */
  readonly account: BackendAccount;
  readonly manner: BackendManner;
  readonly sync: BackendSync;
}

/** The backend of the app. */
export function startBackend(server: StandInServer): BackendPartner {
  const account = annasAccount();
  const sessions = new BackendSessions(account);
  const manner = new BackendManner();
  server
    .serve('/v1/auth/refresh', (request) => {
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
  serveProfiles(server, sessions, manner);
  serveLeases(server, sessions);
  const sync = new BackendSync(sessions, manner);
  sync.serveOn(server);
  return { server, url: server.origin, sessions, account, manner, sync };
}

function annasAccount(): BackendAccount {
  const account = new BackendAccount('user-1', 'anna@mail.example');
  account.addProfile('anna', 'Anna');
  account.addProfile('ben', 'Ben');
  account.addProfile('paula', 'Paula', '1234');
  return account;
}
