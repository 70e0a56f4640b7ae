import type { AnyJob } from './platform/jobs/job.ts';

/** Every job of the app: the host's threads know these and no others. */
export const jobs: readonly AnyJob[] = [];
