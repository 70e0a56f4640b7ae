/*
 * Wraps a native stream in a promise that resolves when the stream ends itself and rejects when
 * the signal aborts or the start throws. These ways out share `finish`, whose `over` flag lets the
 * first one win and silences later events.
 */
import type { ChannelEvent } from '../../src/platform/host/channels.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import type { NativeStreamHandler } from './native_channels.ts';

/** Runs a native stream for one listener, until either of them ends it. */
export function listenToStream(
  start: NativeStreamHandler,
  argument: PlainData,
  onEvent: (event: ChannelEvent) => void,
  signal: AbortSignal,
): Promise<void> {
  return new Promise((resolve, reject) => {
    signal.throwIfAborted();
    let over = false;
    let stop: (() => void) | undefined;
    const finish = (settle: () => void): void => {
      if (over) return;
      over = true;
      signal.removeEventListener('abort', abort);
      // Still undefined when the stream ends inside `start`; the check after the `try` makes up
      // for it.
      stop?.();
      settle();
    };
    const abort = (): void => finish(() => reject(signal.reason));
    const tell = (event: ChannelEvent): void => {
      if (!over) onEvent(event);
    };

    signal.addEventListener('abort', abort);
    try {
      stop = start(argument, {
        send: (value) => tell({ kind: 'value', value }),
        fail: (error) => tell({ kind: 'error', error }),
        end: () => finish(resolve),
      });
    } catch (error) {
      finish(() => reject(error));
    }
    // It may have ended while it started.
    if (over) stop?.();
  });
}
