import type { Host } from '../../platform/host/host.ts';
import { provider } from '../../platform/providers/providers.ts';

/** The machine below the app. The program's entry, and every test, puts its own here. */
export const hostProvider = provider<Host>(() => {
  throw new Error('The app was started without a host.');
});
