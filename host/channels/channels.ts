/*
 * Joins both directions of the channels in one object. Handlers that native parts register are
 * looked up by the app's `invoke` and `listen`, while calls to the app wait in `AppCalls` until
 * its `answer` arrives. Closing aborts one signal that streams and calls to the app follow beside
 * their caller's own.
 */
import type { HostChannels } from '../../src/platform/host/channels.ts';
import type { HostEventHub } from '../host_event_hub.ts';
import type { Running } from '../service.ts';
import { AppCalls } from './app_calls.ts';
import { Handlers } from './handlers.ts';
import { listenToStream } from './listen_to_stream.ts';
import type {
  NativeChannels,
  NativeMethodHandler,
  NativeStreamHandler,
} from './native_channels.ts';

export async function createChannels(
  events: HostEventHub,
): Promise<Running<HostChannels> & NativeChannels> {
  const methods = new Handlers<NativeMethodHandler>();
  const streams = new Handlers<NativeStreamHandler>();
  const calls = new AppCalls(events);
  const closing = new AbortController();

  return {
    // Being async turns the throw of `find`, or of the handler, into a rejection.
    invoke: async (channel, method, argument) => methods.find(channel)(method, argument),
    answer: async (callId, outcome) => calls.answer(callId, outcome),
    listen: async (channel, argument, onEvent, signal) =>
      listenToStream(
        streams.find(channel),
        argument,
        onEvent,
        AbortSignal.any([signal, closing.signal]),
      ),
    handleMethods: (channel, handler) => methods.set(channel, handler),
    handleStream: (channel, handler) => streams.set(channel, handler),
    callApp: (channel, method, argument, signal) =>
      calls.call(channel, method, argument, AbortSignal.any([signal, closing.signal])),
    close: async () => closing.abort(),
  };
}
