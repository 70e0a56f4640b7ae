/*
 * Signs in a device on which nobody types a password. The device asks for two codes, shows the
 * short one, and polls with the long one until somebody has settled the short one elsewhere. The
 * map of attempts links these steps, and the poll turns an approved attempt into a session.
 */
import type { StandInServer } from '../stand_in_server.ts';
import type { BackendAccount } from './account.ts';
import { bodyOf, jsonAnswer } from './answers.ts';
import type { BackendSessions, DeviceNames } from './sessions.ts';
import { signInAnswer } from './sign_in.ts';

interface Attempt {
  readonly userCode: string;
  readonly device: DeviceNames;
  /**
   * Undefined until somebody decides; an account means that the device may sign in to it.
   */
  outcome?: BackendAccount | 'denied' | 'expired';
}

/** Letters and digits that nobody mixes up. */
const CHARACTERS = 'BCDFGHJKLMNPQRSTVWXZ23456789';
const POLL_INTERVAL_S = 2;

/** TVs that wait for somebody to let them in on a phone. */
export class DeviceSignIns {
  /** By device code. */
  private readonly attempts = new Map<string, Attempt>();

  constructor(private readonly sessions: BackendSessions) {}

  /** What a person does on the phone; false for a code that no device shows. */
  settle(userCode: string, outcome: NonNullable<Attempt['outcome']>): boolean {
    const attempt = this.find(userCode);
    // The attempt stays in the map, so settling the same code again replaces the outcome and still
    // returns true.
    if (attempt) attempt.outcome = outcome;
    return attempt !== undefined;
  }

  serveOn(server: StandInServer): void {
    server
      .serve('/v1/auth/device/init', (request) => {
        const userCode = `${randomText(4)}-${randomText(4)}`;
        const deviceCode = `device-${randomText(20)}`;
        // The names that the device sends about itself are kept here, because the session is only
        // made later, by the poll.
        this.attempts.set(deviceCode, { userCode, device: bodyOf(request) });
        return jsonAnswer({
          device_code: deviceCode,
          user_code: userCode,
          verification_uri: `${server.origin}/device`,
          verification_uri_complete: `${server.origin}/device?code=${userCode}`,
          interval: POLL_INTERVAL_S,
          expires_in: 600,
        });
      })
      .serve('/v1/auth/device/poll', (request) => {
        // A missing code becomes the text "undefined", which is no key of the map, so it is
        // answered like an unknown one.
        const attempt = this.attempts.get(String(bodyOf(request).device_code));
        if (!attempt || attempt.outcome === 'expired')
          return jsonAnswer({ status: 'expired_token' });
        const { outcome, device } = attempt;
        if (outcome === undefined) return jsonAnswer({ status: 'authorization_pending' });
        if (outcome === 'denied') return jsonAnswer({ status: 'access_denied' });
        // Only an account is left here, as the words for the other outcomes were answered above.
        return signInAnswer(this.sessions, outcome, device);
      });
  }

  private find(userCode: string): Attempt | undefined {
    // The match is exact, with the dash and in capitals, as in BCDF-2345. Callers that take typed
    // text must bring it into that form first.
    return [...this.attempts.values()].find((attempt) => attempt.userCode === userCode);
  }
}

function randomText(length: number): string {
  // Math.random stays below 1, so with 28 characters the index runs from 0 to 27.
  const pick = () => CHARACTERS[Math.floor(Math.random() * CHARACTERS.length)];
  return Array.from({ length }, pick).join('');
}
