import type { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import type { SimklConnection } from './simkl_connection.ts';

/** How the link stands, or how far somebody is with making one. */
export type SimklConnectionState =
  | SettledSimklState
  | SimklConnecting
  | SimklPinPending
  | FailedSimklState;

/** What giving a PIN up goes back to. */
export type SettledSimklState = SimklNotConnected | SimklConnected;

export type FailedSimklState = SimklConnectionError | SimklConnectionFailed;

/** There is no link, or nobody can say. */
interface SimklNotConnected {
  readonly kind: 'notConnected';
}

interface SimklConnected {
  readonly kind: 'connected';
  readonly connection: SimklConnection;
}

interface PinFlow {
  readonly savedState: SettledSimklState;
}

/** A PIN is on its way. */
interface SimklConnecting extends PinFlow {
  readonly kind: 'connecting';
}

export interface SimklPinPending extends PinFlow {
  readonly kind: 'pinPending';
  readonly userCode: string;
  readonly verificationUrl: string;
  readonly expiresAt: Date;
}

/** No PIN came. */
interface SimklConnectionError extends PinFlow {
  readonly kind: 'error';
  readonly error: unknown;
}

/** Somebody refused the PIN, or it is too old. */
interface SimklConnectionFailed extends PinFlow {
  readonly kind: 'failed';
  readonly error: OrvyApiException;
}
