import type { ChannelCall, ChannelOutcome } from '../host/channels.ts';
import { NoChannelHandlerError } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import type { PlainData } from '../host/plain_data.ts';

export type MethodHandler = (method: string, argument: PlainData) => PlainData | Promise<PlainData>;

/** The part of a host that channels need. */
export type ChannelHost = Pick<Host, 'channels' | 'listen'>;

type Handlers = Map<string, MethodHandler>;

/** One listener a host, since each call wants exactly one answer. */
const handlersOfHosts = new WeakMap<ChannelHost, Handlers>();

/** Answers the calls of one channel; a newer handler takes the place of the older. */
export function handleNativeCalls(
  host: ChannelHost,
  channel: string,
  handler: MethodHandler,
): () => void {
  const handlers = handlersOfHosts.get(host) ?? startListening(host);
  handlers.set(channel, handler);
  return () => {
    if (handlers.get(channel) === handler) handlers.delete(channel);
  };
}

/** Who answers the calls of a channel for the app. */
export function handlerOf(host: ChannelHost, channel: string): MethodHandler | undefined {
  return handlersOfHosts.get(host)?.get(channel);
}

function startListening(host: ChannelHost): Handlers {
  const handlers: Handlers = new Map();
  handlersOfHosts.set(host, handlers);
  host.listen('channelCall', (call) => void answer(host, call, handlers.get(call.channel)));
  return handlers;
}

async function answer(
  host: ChannelHost,
  call: ChannelCall,
  handler?: MethodHandler,
): Promise<void> {
  const outcome = await outcomeOf(call, handler);
  try {
    await host.channels.answer(call.callId, outcome);
  } catch {
    // Without a connection to the host nobody waits for the answer any more.
  }
}

async function outcomeOf(call: ChannelCall, handler?: MethodHandler): Promise<ChannelOutcome> {
  try {
    if (!handler) throw new NoChannelHandlerError(`Nobody listens on ${call.channel}`);
    return { kind: 'result', value: await handler(call.method, call.argument) };
  } catch (error) {
    return { kind: 'error', error };
  }
}
