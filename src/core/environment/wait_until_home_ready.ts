import { provider } from '../../platform/providers/providers.ts';

/** Ends when background work no longer competes with the first home screen. At once, unless the app says more. */
export const waitUntilHomeReadyProvider = provider<() => Promise<void>>(
  () => async () => undefined,
);
