import { provider } from '../../platform/providers/providers.ts';
import { clockProvider } from './clock.ts';

const RANDOM_VALUES = 2 ** 31;

/** One whole number for each run of the app: what is shuffled stays in its order until the next start. */
export const sessionRandomSeedProvider = provider((ref) => {
  const microseconds = BigInt(ref.read(clockProvider)().getTime()) * 1000n;
  return Number(microseconds ^ BigInt(Math.floor(Math.random() * RANDOM_VALUES)));
});
