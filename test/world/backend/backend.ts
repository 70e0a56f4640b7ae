import type { ReceivedRequest, StandInServer } from '../stand_in_server.ts';
import { jsonAnswer, refusal } from './answers.ts';
import { BackendSessions } from './sessions.ts';

export interface BackendPartner {
  readonly server: StandInServer;
  /** What `--backend` takes. */
  readonly url: string;
  readonly sessions: BackendSessions;
}

const USER = {
  id: 'user-1',
  email: 'anna@mail.example',
  email_verified: true,
  created_at: '2026-01-05T18:30:00Z',
};

/** The backend of the app, with one account. */
export function startBackend(server: StandInServer): BackendPartner {
  const sessions = new BackendSessions();
  server
    .serve('/v1/auth/refresh', (request) => {
      const tokens = sessions.renew(bodyOf(request).refresh_token);
      if (!tokens) return refusal(401, 'INVALID_REFRESH_TOKEN', 'This session has ended');
      return jsonAnswer({ user: USER, tokens });
    })
    .serve('/v1/me/legal-acceptance', sessions.guard({ status: 204 }));
  return { server, url: server.origin, sessions };
}

function bodyOf({ body }: ReceivedRequest): Readonly<Record<string, unknown>> {
  return JSON.parse(body.toString() || '{}') as Record<string, unknown>;
}
