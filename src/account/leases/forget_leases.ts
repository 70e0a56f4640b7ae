import { provider } from '../../platform/providers/providers.ts';

/** Gives all leaves to play up when a session ends. Silent by itself: the app hands in whoever holds them. */
export const forgetLeasesProvider = provider<() => void>(() => () => undefined);
