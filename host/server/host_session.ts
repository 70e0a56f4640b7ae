import { HostError } from '../../src/platform/host/errors.ts';
import type { HostEvents } from '../../src/platform/host/events.ts';
import type { Host } from '../../src/platform/host/host.ts';
import { hostCalls } from '../../src/platform/host/host_calls.ts';
import { Wire } from '../../src/platform/host/wire.ts';
import type { WireChannel, WireOptions } from '../../src/platform/host/wire.ts';
import { Openings } from './openings.ts';

type Call = (...values: readonly unknown[]) => Promise<unknown>;

/** Serves a host to one user at the other end of a channel: the page, or a job in its thread. */
export class HostSession {
  readonly wire: Wire;
  private readonly openings: Openings;
  private readonly gone = new AbortController();
  private readonly listening = new Map<string, () => void>();

  /** Calls wait for `ready`, so that whoever used the host before has left it. */
  constructor(
    private readonly host: Host,
    channel: WireChannel,
    options?: Pick<WireOptions, 'streamAddress'>,
    private readonly ready?: Promise<void>,
  ) {
    this.openings = new Openings(host);
    this.wire = new Wire(channel, {
      ...options,
      answer: (name, values) => this.answer(name, values),
      hear: (name, value) => this.hear(name, value),
    });
  }

  /** Ends what the user left behind: running calls, transactions, handles, players, subscriptions. */
  async end(): Promise<void> {
    for (const stop of this.listening.values()) stop();
    this.listening.clear();
    this.gone.abort();
    this.wire.close(() => new HostError('HOST_LOST', 'The user of this host is gone'));
    await this.openings.end();
  }

  private async answer(name: string, values: readonly unknown[]): Promise<unknown> {
    const call = this.find(name);
    await this.ready;
    const result = await call(...(name === 'jobs.run' ? this.boundToUser(values) : values));
    await this.openings.note(name, values, result);
    return result;
  }

  private find(name: string): Call {
    const [service = '', method = ''] = name.split('.');
    const calls = Object.hasOwn(hostCalls, service) && hostCalls[service as keyof typeof hostCalls];
    if (!calls || !Object.hasOwn(calls, method)) {
      throw new HostError('NOT_SUPPORTED', `The host has no call ${name}`);
    }
    const owner = this.host[service as keyof typeof hostCalls] as unknown as Record<string, Call>;
    return (...rest) => owner[method]!(...rest);
  }

  /** A job without its user would work for nobody, beside the one that a new page starts. */
  private boundToUser([name, request, options]: readonly unknown[]): readonly unknown[] {
    const given = options as { readonly signal?: AbortSignal } | undefined;
    const signals = [this.gone.signal, ...(given?.signal ? [given.signal] : [])];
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
