import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';

/** Tells of each key, click and touch, whatever it does. */
export const pressesProvider = provider(() => new Broadcast());
