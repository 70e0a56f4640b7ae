/*
 * Turns an event sent to the app into a promise. `call` stores a settler under a fresh number and
 * emits that number with the request; `answer` finds the settler by it. An abort and a missing
 * listener go through `answer` as well, so a call leaves the map whichever way it ends.
 */
import type { ChannelOutcome } from '../../src/platform/host/channels.ts';
import { NoChannelHandlerError } from '../../src/platform/host/errors.ts';
import type { PlainData } from '../../src/platform/host/plain_data.ts';
import type { HostEventHub } from '../host_event_hub.ts';

/** Calls from native parts that the app has not answered yet. */
export class AppCalls {
  private readonly waiting = new Map<number, (outcome: ChannelOutcome) => void>();
  private lastCall = 0;

  constructor(private readonly events: HostEventHub) {}

  call(
    channel: string,
    method: string,
    argument: PlainData,
    signal: AbortSignal,
  ): Promise<PlainData> {
    return new Promise((resolve, reject) => {
      signal.throwIfAborted();
      const callId = ++this.lastCall;
      const abort = (): void => this.answer(callId, { kind: 'error', error: signal.reason });
      this.waiting.set(callId, (outcome) => {
        signal.removeEventListener('abort', abort);
        if (outcome.kind === 'result') resolve(outcome.value);
        else reject(outcome.error);
      });
      signal.addEventListener('abort', abort);

      // A listener that answers during the emit finds its call only because the settler is stored
      // by now.
      if (this.events.emit('channelCall', { callId, channel, method, argument })) return;
      const error = new NoChannelHandlerError('No page listens to native calls');
      this.answer(callId, { kind: 'error', error });
    });
  }

  /** Only the first answer of a call counts. */
  answer(callId: number, outcome: ChannelOutcome): void {
    const settle = this.waiting.get(callId);
    // Taken out before it settles, so a second answer finds nothing and is dropped.
    this.waiting.delete(callId);
    settle?.(outcome);
  }
}
