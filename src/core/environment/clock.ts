import { provider } from '../../platform/providers/providers.ts';

/** Tells the current time. */
export type Clock = () => Date;

export const clockProvider = provider<Clock>(() => () => new Date());
