import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** Whether the backend ended the session, so that the user is asked to sign in again. */
export class SessionExpiredNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  raise(): void {
    this.state = true;
  }

  clear(): void {
    this.state = false;
  }
}

export const sessionExpiredProvider = notifierProvider(SessionExpiredNotifier);
