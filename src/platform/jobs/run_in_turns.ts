import { nextTurn } from '../frames/next_turn.ts';
import type { Host } from '../host/host.ts';
import type { Job } from './job.ts';
import { runJob } from './run_job.ts';

export interface PieceReceiver {
  readonly signal?: AbortSignal;
  readonly onPiece: (piece: Uint8Array) => void;
}

/**
 * Runs a job that answers with many pieces, and takes each in a turn of its own: they arrive in bursts,
 * and nothing else would get its turn before the last of them. Bytes cost the least to receive.
 */
export async function runInTurns<Request>(
  host: Pick<Host, 'jobs'>,
  job: Job<Request, Uint8Array, void>,
  request: Request,
  { signal, onPiece }: PieceReceiver,
): Promise<void> {
  let taken = Promise.resolve();
  const take = async (piece: Uint8Array): Promise<void> => {
    onPiece(piece);
    await nextTurn();
  };
  await runJob(host, job, request, {
    signal,
    onProgress: (piece) => {
      taken = taken.then(() => take(piece));
    },
  });
  await taken;
}
