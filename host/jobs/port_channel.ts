/*
 * Adapts a message port or a worker to the two calls of a wire: posting and listening.
 */
import type { MessagePort, Worker } from 'node:worker_threads';
import type { WireChannel } from '../../src/platform/host/wire/wire.ts';

export function portChannel(port: MessagePort | Worker): WireChannel {
  return {
    post: (message) => port.postMessage(message),
    on: (listener) => void port.on('message', listener),
  };
}
