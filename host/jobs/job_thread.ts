/*
 * Runs one job in a worker thread and gives that thread access to the host. Two channels are in
 * use: the worker's own port carries the call of the job and its result, and a separate pair of
 * ports carries what the job asks of the host. `run` settles with the job, with the reason of an
 * abort once the grace time is over, or with `JOB_CRASHED`. It leaves the thread alive, so the
 * caller has to call `end` afterwards.
 */
import { MessageChannel, Worker } from 'node:worker_threads';
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostFolders } from '../../src/platform/host/files.ts';
import type { Host } from '../../src/platform/host/host.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import { Wire } from '../../src/platform/host/wire/wire.ts';
import { HostSession } from '../server/host_session.ts';
import { portChannel } from './port_channel.ts';
import type { JobCall, JobThreadData } from './serve_jobs.ts';

/** How long an aborted job may take to end by itself. */
const GRACE_MS = 2000;

/** A thread for one job, so that nothing of it is left when it ends. */
export class JobThread {
  private readonly worker: Worker;
  private readonly wire: Wire;
  private readonly session: HostSession;
  private readonly ports = new MessageChannel();

  constructor(program: string, host: Host, folders: HostFolders) {
    const hostPort = this.ports.port2;
    const workerData: JobThreadData = { folders, hostPort };
    this.session = new HostSession(host, portChannel(this.ports.port1));
    // The port must be transferred as well as named in `workerData`, since a port can't be copied.
    this.worker = new Worker(program, { workerData, transferList: [hostPort] });
    this.wire = new Wire(portChannel(this.worker));
    this.worker.on('error', (cause) => this.crash(cause));
    // A thread that throws emits `error` first and then `exit`. `end` causes an `exit` too, which
    // fails a call that is still open.
    this.worker.on('exit', () => this.crash());
  }

  async run(...call: JobCall): Promise<PlainData> {
    const { signal } = call[2];
    let grace: NodeJS.Timeout | undefined;
    const abort = (): void => {
      grace = setTimeout(() => this.wire.close(() => signal?.reason as Error), GRACE_MS);
    };
    // A signal that has already aborted would not fire again, so callers check it before.
    signal?.addEventListener('abort', abort);
    try {
      return (await this.wire.call('run', call)) as PlainData;
    } finally {
      signal?.removeEventListener('abort', abort);
      clearTimeout(grace);
    }
  }

  async end(): Promise<void> {
    // The thread stops first, so that it can ask nothing more of a session that is ending.
    await this.worker.terminate();
    await this.session.end();
    this.ports.port1.close();
  }

  private crash(cause?: unknown): void {
    this.wire.close(() => new HostError('JOB_CRASHED', 'The thread of the job broke', { cause }));
  }
}
