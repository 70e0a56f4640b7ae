import { HostError } from '../errors.ts';
import type { HostEvents } from '../events.ts';
import type { Host } from '../host.ts';
import { throwLater } from '../throw_later.ts';
import { hostCalls, type HostServices } from './host_calls.ts';
import { Wire } from './wire.ts';
import type { WireChannel, WireOptions } from './wire.ts';

type EventName = keyof HostEvents;
type Listener = (value: never) => void;

/** A host at the other end of a wire. It stays the same while wires break and are replaced. */
export class RemoteHost {
  readonly host: Host;
  private readonly listeners = new Map<EventName, Set<Listener>>();
  private wire: Wire | undefined;
  /** Calls wait for the first channel; once it was there they fail without one. */
  private begin: (() => void) | undefined;
  private begun: Promise<void> | undefined = new Promise((resolve) => {
    this.begin = resolve;
  });

  constructor() {
    this.host = { ...this.services(), listen: (name, listener) => this.listen(name, listener) };
  }

  /** From now on calls go over this channel. */
  connect(channel: WireChannel, options?: Pick<WireOptions, 'openAddress'>): void {
    this.wire = new Wire(channel, {
      ...options,
      hear: (name, value) => this.hear(name as EventName, value),
    });
    for (const name of this.listeners.keys()) this.wire.tell('listen', name);
    this.begin?.();
  }

  /** Pending calls fail at once, and later ones until there is a new channel. */
  disconnect(reason: () => Error): void {
    this.wire ??= new Wire({ post: () => undefined, on: () => undefined });
    this.wire.close(reason);
    this.begin?.();
  }

  private services(): HostServices {
    const services = Object.entries(hostCalls).map(([service, calls]) => {
      const functions = Object.keys(calls).map((name) => [
        name,
        (...values: unknown[]) => this.call(`${service}.${name}`, values),
      ]);
      return [service, Object.fromEntries(functions) as unknown];
    });
    return Object.fromEntries(services) as HostServices;
  }

  private async call(name: string, values: readonly unknown[]): Promise<unknown> {
    await this.begun;
    if (!this.wire) throw new HostError('HOST_LOST', 'There is no connection to the host');
    return this.wire.call(name, values);
  }

  private listen<Name extends EventName>(
    name: Name,
    listener: (value: HostEvents[Name]) => void,
  ): () => void {
    // Its own function for each call, so that one listener may be added twice.
    const own = (value: HostEvents[Name]): void => listener(value);
    const others = this.listeners.get(name);
    if (others) others.add(own);
    else {
      this.listeners.set(name, new Set([own]));
      this.wire?.tell('listen', name);
    }
    return () => {
      const listeners = this.listeners.get(name);
      if (!listeners?.delete(own) || listeners.size > 0) return;
      this.listeners.delete(name);
      this.wire?.tell('unlisten', name);
    };
  }

  private hear(name: EventName, value: unknown): void {
    for (const listener of this.listeners.get(name) ?? []) {
      try {
        listener(value as never);
      } catch (error) {
        // One broken listener must not keep the others from hearing.
        throwLater(error);
      }
    }
  }
}

/** A host over a channel that lasts as long as its user: the one a job sees in its thread. */
export function hostOver(channel: WireChannel): Host {
  const remote = new RemoteHost();
  remote.connect(channel);
  return remote.host;
}
