import { EventEmitter } from 'node:events';
import type { HostEvents } from '../src/platform/host/events.ts';

/** Where the services of a host tell what happened, and whoever listens hears it. */
export class HostEventHub {
  private readonly emitter = new EventEmitter().setMaxListeners(0);

  listen<Name extends keyof HostEvents>(
    name: Name,
    listener: (value: HostEvents[Name]) => void,
  ): () => void {
    // Its own function for each call, so that one listener may be added twice.
    const own = (value: HostEvents[Name]): void => listener(value);
    this.emitter.on(name, own);
    return () => void this.emitter.off(name, own);
  }

  /** Answers whether anybody heard it. */
  emit<Name extends keyof HostEvents>(name: Name, value: HostEvents[Name]): boolean {
    return this.emitter.emit(name, value);
  }
}
