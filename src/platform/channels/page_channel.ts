/*
 * Joins two ends in memory, with one handler slot for each: a call made at one end looks up the
 * slot of the other at that moment, and is refused when that is empty.
 */
import { NoChannelHandlerError } from '../host/errors.ts';
import type { MethodChannel } from './method_channel.ts';
import type { MethodHandler } from './native_calls.ts';

export type ChannelEnd = Pick<MethodChannel, 'invoke' | 'setHandler'>;

/** A channel to a part that stands in for a native one within the page itself. */
export function createPageChannel(): { readonly app: ChannelEnd; readonly native: ChannelEnd } {
  const handlers: { app?: MethodHandler; native?: MethodHandler } = {};
  const endOf = (own: 'app' | 'native', other: 'app' | 'native'): ChannelEnd => ({
    async invoke(method, argument = null) {
      const handler = handlers[other];
      if (!handler) throw new NoChannelHandlerError(`Nobody takes ${method}`);
      return handler(method, argument);
    },
    setHandler(handler) {
      handlers[own] = handler;
      return () => {
        // The slot may hold a newer handler by now, which an older remover must leave in place.
        if (handlers[own] === handler) handlers[own] = undefined;
      };
    },
  });
  return { app: endOf('app', 'native'), native: endOf('native', 'app') };
}
