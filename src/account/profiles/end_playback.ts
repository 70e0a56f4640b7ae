import { provider } from '../../platform/providers/providers.ts';

/** Ends what plays before another profile comes into use. Silent by itself: the app hands in whoever knows what plays. */
export const endPlaybackProvider = provider<() => void>(() => () => undefined);
