import { NoChannelHandlerError } from '../host/errors.ts';
import type { PlainData } from '../host/plain_data.ts';
import { type ChannelHost, handlerOf, type MethodHandler } from './native_calls.ts';

export interface EventSink {
  send(value: PlainData): void;
  end(): void;
}

/** Begins to tell events to one listener; the answer stops it. */
type StreamHandler = (sink: EventSink) => () => void;

/** The side of a part that stands in for a native one. */
export interface NativeSide {
  handleMethods(channel: string, handler: MethodHandler): () => void;
  handleStream(channel: string, handler: StreamHandler): () => void;
  /** Calls whoever answers for the app on that channel. */
  callApp(channel: string, method: string, argument?: PlainData): Promise<PlainData>;
}

/** Named channels within the page: for the app they are like those of its host. */
export function createPageChannels(): { readonly app: ChannelHost; readonly native: NativeSide } {
  const methods = new Map<string, MethodHandler>();
  const streams = new Map<string, StreamHandler>();
  const app: ChannelHost = {
    channels: {
      invoke: async (channel, method, argument) => find(methods, channel)(method, argument),
      answer: async () => undefined,
      listen: (channel, _argument, onEvent, signal) =>
        new Promise((resolve) => {
          const stop = find(
            streams,
            channel,
          )({
            send: (value) => onEvent({ kind: 'value', value }),
            end: resolve,
          });
          signal.addEventListener('abort', stop, { once: true });
        }),
    },
    listen: () => () => undefined,
  };
  return {
    app,
    native: {
      handleMethods: (channel, handler) => put(methods, channel, handler),
      handleStream: (channel, handler) => put(streams, channel, handler),
      async callApp(channel, method, argument = null) {
        const handler = handlerOf(app, channel);
        if (!handler) throw new NoChannelHandlerError(`Nobody listens on ${channel}`);
        return handler(method, argument);
      },
    },
  };
}

function put<Handler>(
  handlers: Map<string, Handler>,
  channel: string,
  handler: Handler,
): () => void {
  handlers.set(channel, handler);
  return () => {
    if (handlers.get(channel) === handler) handlers.delete(channel);
  };
}

function find<Handler>(handlers: ReadonlyMap<string, Handler>, channel: string): Handler {
  const handler = handlers.get(channel);
  if (!handler) throw new NoChannelHandlerError(`Nobody listens on ${channel}`);
  return handler;
}
