import type { HttpLimits } from '../../platform/host/http.ts';

/** For each request of the backend. */
export const REQUEST_LIMITS: HttpLimits = {
  connectMs: 10_000,
  headMs: 30_000,
  chunkMs: 30_000,
  totalMs: 120_000,
};
