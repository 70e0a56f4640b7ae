import type { PlainData } from '../host/plain_data.ts';
import type { ChannelHost } from './native_calls.ts';

interface EventListener {
  readonly onValue: (value: PlainData) => void;
  /** The stream goes on after an error of the native side. */
  readonly onError?: (error: unknown) => void;
  /** The last call, unless the listener itself cancelled. */
  readonly onEnd?: () => void;
}

/** A stream of a native part, by the name of its channel. Each listener has a stream of its own. */
export class EventChannel {
  constructor(
    private readonly host: ChannelHost,
    readonly name: string,
  ) {}

  /** The answer cancels the stream; nothing is heard after it, and cancelling twice is harmless. */
  listen(listener: EventListener, argument: PlainData = null): () => void {
    const cancelling = new AbortController();
    void this.run(listener, argument, cancelling.signal);
    return () => cancelling.abort();
  }

  private async run(
    { onValue, onError, onEnd }: EventListener,
    argument: PlainData,
    signal: AbortSignal,
  ): Promise<void> {
    try {
      await this.host.channels.listen(
        this.name,
        argument,
        (event) => {
          if (signal.aborted) return;
          if (event.kind === 'value') onValue(event.value);
          else onError?.(event.error);
        },
        signal,
      );
    } catch (error) {
      if (!signal.aborted) onError?.(error);
    }
    if (!signal.aborted) onEnd?.();
  }
}
