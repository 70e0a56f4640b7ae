import { provider } from '../../platform/providers/providers.ts';

/** Gives all leaves to play up when a session ends. Nobody holds one yet: who does puts its own here. */
export const forgetLeasesProvider = provider<() => void>(() => () => undefined);
