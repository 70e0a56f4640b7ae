import { provider } from '../../platform/providers/providers.ts';

/**
 * Does the work while no sync cycle runs: what a cycle before it still brings is dropped. For changes
 * of who is signed in or which profile is selected.
 */
export type RunPaused = <T>(work: () => Promise<T>) => Promise<T>;

/** Without an engine there is nothing to stop. */
export const runPausedProvider = provider<RunPaused>(() => (work) => work());
