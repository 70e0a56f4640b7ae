/*
 * Binds the indexing job to the host, so that a caller hands over just a request, a progress
 * callback and an abort signal, and gets a promise of the result.
 */
import { hostProvider } from '../core/environment/host_provider.ts';
import { runJob } from '../platform/jobs/run_job.ts';
import { provider } from '../platform/providers/providers.ts';
import {
  type IndexJobRequest,
  type IndexJobResult,
  indexSourceJob,
} from './reading/index_source_job.ts';
import type { IndexingProgressMessage } from './reading/index_totals.ts';

/**
 * Callers know this plain function type alone, so an override of the provider can put another
 * reader in the job's place.
 */
export type IndexingWorkerRunner = (
  request: IndexJobRequest,
  onProgress: (message: IndexingProgressMessage) => void,
  signal: AbortSignal,
) => Promise<IndexJobResult>;

/** Reads a source away from the app's event loop. */
export const indexingWorkerRunnerProvider = provider<IndexingWorkerRunner>(
  (ref) => (request, onProgress, signal) =>
    runJob(ref.read(hostProvider), indexSourceJob, request, { onProgress, signal }),
);
