import type { AccountSession } from '../account_session.ts';
import { AuthTokens } from '../auth_tokens.ts';

/** The session of an account that is signed in and online. */
export function sessionOf(id: string, changes: Partial<AccountSession> = {}): AccountSession {
  return {
    user: {
      id,
      email: 'anna@mail.example',
      emailVerified: true,
      createdAt: new Date('2026-12-20T21:00:00Z'),
    },
    tokens: new AuthTokens('access', 'refresh', 'Bearer', new Date('2100-01-01T00:00:00Z')),
    offline: false,
    restoredFromDevice: false,
    ...changes,
  };
}
