/*
 * Answers two requests: a login that gives out a key for the right email and password, and a list
 * of addons for whoever sends that key back. Both read the partner object when a request comes in,
 * so an addon pushed to its list later is in the next answer.
 */
import type { AddonsPartner } from '../addons/addons.ts';
import { bodyOf, jsonAnswer } from '../backend/answers.ts';
import type { StandInServer } from '../stand_in_server.ts';

/**
 * Login hands this out and the addon list compares with it; it stays the same for every login, so
 * a key outlives the session that got it.
 */
const AUTH_KEY = 'annas-key';

export interface StremioPartner {
  readonly server: StandInServer;
  readonly email: string;
  readonly password: string;
  /** What `addons` holds for the account; more can be added. */
  readonly addons: unknown[];
}

/** Stremio's account service, with one account. */
export function startStremio(
  server: StandInServer,
  { url, server: addons }: AddonsPartner,
): StremioPartner {
  const partner: StremioPartner = {
    server,
    email: 'anna@mail.example',
    password: 'lamp',
    addons: [
      addon('Evening Films', `${url}/manifest.json`),
      // Nobody listens there.
      addon('Gone Addon', 'http://127.0.0.1:9/manifest.json'),
      addon('Morning Series', `${addons.origin}/morning/manifest.json`),
      // It only runs inside of Stremio's own player.
      addon('Local Files', 'stremio://local/manifest.json'),
    ],
  };
  server
    .serve('/api/login', (request) => {
      const { email, password } = bodyOf(request);
      // Both must match exactly, capitals included.
      const isKnown = email === partner.email && password === partner.password;
      return jsonAnswer(
        isKnown
          ? { result: { authKey: AUTH_KEY, user: { _id: '1', email } } }
          : { error: { message: 'Wrong passphrase', code: 3, wrongPass: true } },
      );
    })
    .serve('/api/addonCollectionGet', (request) => {
      const isKnown = bodyOf(request)['authKey'] === AUTH_KEY;
      return jsonAnswer(
        isKnown
          ? { result: { addons: partner.addons, lastModified: '2026-01-01T00:00:00.000Z' } }
          : { error: { message: 'Session does not exist', code: 1 } },
      );
    });
  return partner;
}

/**
 * Builds one entry of the collection; the id comes from the name, so "Evening Films" becomes
 * "evening.films".
 */
function addon(name: string, transportUrl: string): object {
  return {
    transportUrl,
    transportName: '',
    manifest: { id: name.toLowerCase().replace(' ', '.'), name, types: ['movie', 'series'] },
    flags: { official: false },
  };
}
