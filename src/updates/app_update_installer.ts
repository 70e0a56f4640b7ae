/*
 * Takes a manifest down the path its transport names and reports each step through a callback. No
 * state is kept here: the caller stores what it is told, and a failure is thrown rather than told
 * as a phase. A successful run ends at 'waitingUserAction', not at 'completed'.
 */
import { enumeration, type ValueOf } from '../core/enumeration/enumeration.ts';
import type { Host } from '../platform/host/host.ts';
import { AppUpdateException } from './app_update_exception.ts';
import type { AppUpdateManifest } from './app_update_manifest.ts';

export const AppUpdateInstallPhase = enumeration('AppUpdateInstallPhase', [
  'idle',
  'preparing',
  'downloading',
  'verifying',
  'openingInstaller',
  /** The rest is done outside of the app. */
  'waitingUserAction',
  'completed',
  'failed',
]);
export type AppUpdateInstallPhase = ValueOf<typeof AppUpdateInstallPhase>;

export interface AppUpdateProgress {
  readonly phase: AppUpdateInstallPhase;
  /** From 0 to 1, while it downloads. */
  readonly fraction?: number;
}

/**
 * While one of these holds, the controller ignores another startUpdate. 'waitingUserAction' and
 * 'failed' are left out, so an update can be started again from both.
 */
const UNDER_WAY: readonly AppUpdateInstallPhase[] = [
  'preparing',
  'downloading',
  'verifying',
  'openingInstaller',
];

export function isUnderWay({ phase }: AppUpdateProgress): boolean {
  return UNDER_WAY.includes(phase);
}

type Tell = (progress: AppUpdateProgress) => void;

/** Brings an update to where the person goes on with it. */
export class AppUpdateInstaller {
  constructor(private readonly host: Pick<Host, 'updates' | 'device'>) {}

  async install({ transport, signed, url }: AppUpdateManifest, tell: Tell): Promise<void> {
    const { updates, device } = this.host;
    tell({ phase: 'preparing' });
    if (transport === 'manualInstaller') {
      // A fraction of 0.4 is told as 'downloading' with 0.4; at 1 the phase becomes 'verifying'
      // without a fraction, so the percentage gives way to plain words.
      await updates.install(signed, (fraction) => {
        tell(fraction < 1 ? { phase: 'downloading', fraction } : { phase: 'verifying' });
      });
    } else if (transport === 'storeRedirect') {
      tell({ phase: 'openingInstaller' });
      await device.openOutside(url);
    } else {
      // The policy's TRANSPORTS_HERE names the same two transports; one added there without a
      // branch here ends in this error.
      throw new AppUpdateException('NO_WAY_TO_INSTALL', `${transport} does not exist here`);
    }
    tell({ phase: 'waitingUserAction' });
  }
}
