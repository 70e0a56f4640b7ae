import { HostError } from '../../src/platform/host/errors.ts';
import type { HostEvents } from '../../src/platform/host/events.ts';
import type { Host } from '../../src/platform/host/host.ts';
import type { JobOptions } from '../../src/platform/host/jobs.ts';
import { hostCalls } from '../../src/platform/host/wire/host_calls.ts';
import { Wire } from '../../src/platform/host/wire/wire.ts';
import type { WireChannel, WireOptions } from '../../src/platform/host/wire/wire.ts';
import { Openings } from './openings.ts';

type Call = (...values: readonly unknown[]) => Promise<unknown>;

interface SessionOptions extends Pick<WireOptions, 'streamAddress'> {
  /** Of an earlier session of the same user. */
  readonly openings?: Openings;
  /** Calls wait for it, so that whoever used the host before has left. */
  readonly ready?: Promise<void>;
}

/** Serves a host to one user at the other end of a channel: the page, or a job in its thread. */
export class HostSession {
  readonly wire: Wire;
  readonly openings: Openings;
  private readonly left = new AbortController();
  private readonly listening = new Map<string, () => void>();

  constructor(
    private readonly host: Host,
    channel: WireChannel,
    private readonly options: SessionOptions = {},
  ) {
    this.openings = options.openings ?? new Openings(host);
    this.wire = new Wire(channel, {
      streamAddress: options.streamAddress,
      answer: (name, values) => this.answer(name, values),
      hear: (name, value) => this.hear(name, value),
    });
  }

  /** The channel broke: ends calls, jobs, streams and transactions, and keeps all other openings. */
  async leave(): Promise<void> {
    for (const stop of this.listening.values()) stop();
    this.listening.clear();
    this.left.abort();
    this.wire.close(() => new HostError('HOST_LOST', 'The user of this host is gone'));
    await this.openings.endTransactions();
  }

  /** The user is gone for good. */
  async end(): Promise<void> {
    await this.leave();
    await this.openings.endAll();
  }

  private async answer(name: string, values: readonly unknown[]): Promise<unknown> {
    const call = this.find(name);
    await this.options.ready;
    const result = await call(...(name === 'jobs.run' ? this.boundToUser(values) : values));
    await this.openings.note(name, values, result, this.left.signal.aborted);
    return result;
  }

  private find(name: string): Call {
    const [service = '', method = ''] = name.split('.');
    const calls = Object.hasOwn(hostCalls, service) && hostCalls[service as keyof typeof hostCalls];
    if (!calls || !Object.hasOwn(calls, method)) {
      throw new HostError('NOT_SUPPORTED', `The host has no call ${name}`);
    }
    const owner = this.host[service as keyof typeof hostCalls] as unknown as Record<string, Call>;
    return (...values) => owner[method]!(...values);
  }

  /** A job without its user would work for nobody, beside the one that a new page starts. */
  private boundToUser([name, request, options]: readonly unknown[]): readonly unknown[] {
    const given = options as Pick<JobOptions, 'signal' | 'isShared'> | undefined;
    if (given?.isShared) return [name, request, { isShared: true }];
    const signals = [this.left.signal, ...(given?.signal ? [given.signal] : [])];
    return [name, request, { ...given, signal: AbortSignal.any(signals) }];
  }

  private hear(order: string, value: unknown): void {
    const name = value as keyof HostEvents;
    this.listening.get(name)?.();
    this.listening.delete(name);
    if (order !== 'listen') return;
    this.listening.set(
      name,
      this.host.listen(name, (event) => this.wire.tell(name, event)),
    );
  }
}
