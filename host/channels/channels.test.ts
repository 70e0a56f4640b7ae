/*
 * Runs the same tests against the channels directly and through a host session over a message
 * port, so both ways must carry values, errors and endings alike. A starter gives the app's side
 * and the native side of one set of channels; a test registers a handler on one side and calls
 * from the other. What a starter opens it pushes onto `ends`, which is new for each test and run
 * after it.
 */
import { MessageChannel } from 'node:worker_threads';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { EventChannel } from '../../src/platform/channels/event_channel.ts';
import { MethodChannel } from '../../src/platform/channels/method_channel.ts';
import type { ChannelHost } from '../../src/platform/channels/native_calls.ts';
import { ChannelError, NoChannelHandlerError } from '../../src/platform/host/errors.ts';
import type { Host } from '../../src/platform/host/host.ts';
import { hostOver } from '../../src/platform/host/wire/remote_host.ts';
import { HostEventHub } from '../host_event_hub.ts';
import { portChannel } from '../jobs/port_channel.ts';
import { HostSession } from '../server/host_session.ts';
import { createChannels } from './channels.ts';
import type { NativeChannels, NativeSink } from './native_channels.ts';

let ends: (() => unknown)[];

beforeEach(() => {
  ends = [];
});

afterEach(() => Promise.all(ends.map((end) => end())));

interface Sides {
  readonly app: ChannelHost;
  readonly native: NativeChannels;
}

async function inOneProcess(): Promise<Sides> {
  const events = new HostEventHub();
  const channels = await createChannels(events);
  ends.push(() => channels.close());
  return { app: { channels, listen: events.listen.bind(events) }, native: channels };
}

/**
 * Only the app's side crosses the port. The native side is the very object that `inOneProcess`
 * made, so a test can register handlers on it without a round trip.
 */
async function overWire(): Promise<Sides> {
  const { app, native } = await inOneProcess();
  const { port1, port2 } = new MessageChannel();
  // The cast lets an object with just `channels` and `listen` pass for a host, which is enough
  // while the tests use no other service.
  const session = new HostSession(app as Host, portChannel(port1));
  // The port closes after the session has ended, not beside it.
  ends.push(() => session.end().then(() => port1.close()));
  return { app: hostOver(portChannel(port2)), native };
}

const patience = (): AbortSignal => AbortSignal.timeout(5000);

describe.each([
  ['in one process', inOneProcess],
  ['over a wire', overWire],
])('channels %s', (_, start) => {
  test('the app calls a native part and hears each kind of failure', async () => {
    const { app, native } = await start();
    const player = new MethodChannel(app, 'player');
    // Nothing is registered yet, so this fails in the lookup of the channel. The `unknown` call
    // below gets the same class of error from the handler itself.
    await expect(player.invoke('launch')).rejects.toBeInstanceOf(NoChannelHandlerError);

    const remove = native.handleMethods('player', (method, argument) => {
      if (method === 'echo') return argument;
      if (method === 'refuse') throw new ChannelError('BUSY', 'Already playing');
      if (method === 'break') throw new TypeError('A fault');
      throw new NoChannelHandlerError(method);
    });
    expect(await player.invoke('echo', { at: [1, 'é', null] })).toEqual({ at: [1, 'é', null] });
    // Kept in a variable so that the class and the fields are checked on one and the same
    // rejection.
    const refused = player.invoke('refuse');
    await expect(refused).rejects.toBeInstanceOf(ChannelError);
    await expect(refused).rejects.toMatchObject({ code: 'BUSY', message: 'Already playing' });
    await expect(player.invoke('break')).rejects.toThrow(new TypeError('A fault'));
    await expect(player.invoke('unknown')).rejects.toBeInstanceOf(NoChannelHandlerError);

    remove();
    await expect(player.invoke('echo')).rejects.toBeInstanceOf(NoChannelHandlerError);
  });

  test('a native part calls the app and hears each kind of failure', async () => {
    const { app, native } = await start();
    const call = (method: string): Promise<unknown> =>
      native.callApp('live', method, [method], patience());
    // The app listens to nothing yet, so the call is refused at once instead of waiting for
    // `patience`.
    await expect(call('search')).rejects.toBeInstanceOf(NoChannelHandlerError);

    const channel = new MethodChannel(app, 'live');
    const remove = channel.setHandler(async (method, argument) => {
      if (method === 'refuse') throw new ChannelError('NO', 'Not now');
      if (method === 'break') throw new TypeError('A fault');
      return { method, argument };
    });
    // The app's own call arrives after it has said that it listens.
    await expect(channel.invoke('any')).rejects.toBeInstanceOf(NoChannelHandlerError);

    expect(await call('search')).toEqual({ method: 'search', argument: ['search'] });
    await expect(call('refuse')).rejects.toMatchObject({ code: 'NO', message: 'Not now' });
    await expect(call('break')).rejects.toThrow(new TypeError('A fault'));
    // The page listens by now, but only `live` has a handler. The refusal has to come from the
    // app's side this time.
    const nobody = native.callApp('other', 'search', null, patience());
    await expect(nobody).rejects.toBeInstanceOf(NoChannelHandlerError);

    remove();
    await expect(call('search')).rejects.toBeInstanceOf(NoChannelHandlerError);
  });

  test('a stream brings values and errors in order, until the native part ends it', async () => {
    const { app, native } = await start();
    const stopped = vi.fn();
    native.handleStream('events', (argument, sink) => {
      sink.send(argument);
      sink.fail(new ChannelError('LATE', 'Too late'));
      sink.send('after the error');
      // Ends the stream after the handler has returned `stopped`. Ending it inside the handler
      // would take the other path, where the stop function isn't known yet.
      setImmediate(() => {
        sink.end();
        // The stream is over by now, so this value must not show up in `heard`.
        sink.send('never heard');
      });
      return stopped;
    });

    const heard: unknown[] = [];
    await new Promise<void>((resolve) => {
      const listener = {
        onValue: (value: unknown) => heard.push(value),
        onError: (error: unknown) => heard.push((error as ChannelError).code),
        onEnd: resolve,
      };
      new EventChannel(app, 'events').listen(listener, { id: 7 });
    });
    expect(heard).toEqual([{ id: 7 }, 'LATE', 'after the error']);
    expect(stopped).toHaveBeenCalledOnce();
  });

  test('cancelling a stream stops its native part, and nothing more is heard', async () => {
    const { app, native } = await start();
    const onValue = vi.fn();
    const onEnd = vi.fn();
    let sink: NativeSink | undefined;
    const stopped = new Promise<void>((resolve) => {
      native.handleStream('events', (_argument, given) => {
        sink = given;
        given.send('first');
        // The promise's own `resolve` serves as the stop function, so `stopped` settles when the
        // host stops the stream.
        return resolve;
      });
    });
    const cancel = new EventChannel(app, 'events').listen({ onValue, onEnd });
    await vi.waitFor(() => expect(onValue).toHaveBeenCalledOnce());
    // Sent before the cancel, so it may or may not be heard. That is why the check below names
    // only the value sent afterwards.
    sink?.send('on its way');
    cancel();
    // A second cancel must do no harm.
    cancel();
    await stopped;
    sink?.send('too late');
    expect(onValue).not.toHaveBeenCalledWith('too late');
    expect(onEnd).not.toHaveBeenCalled();
  });

  test('a stream that nobody offers fails and ends', async () => {
    const { app } = await start();
    const heard: unknown[] = [];
    const onError = (error: unknown): unknown => heard.push(error);
    // Waiting for `onEnd` proves that the stream ends as well as fails; without an end the test
    // would hang.
    await new Promise<void>((onEnd) => {
      new EventChannel(app, 'nothing').listen({ onValue: () => undefined, onError, onEnd });
    });
    expect(heard).toEqual([expect.any(NoChannelHandlerError)]);
  });
});

test('a native call ends with the patience of its caller when the page is gone', async () => {
  const { app, native } = await inOneProcess();
  // Hears the call and never answers. Without a listener the call would fail at once with
  // `NoChannelHandlerError`, and the abort would go untested.
  app.listen('channelCall', () => undefined);
  const giveUp = new AbortController();
  const call = native.callApp('live', 'search', null, giveUp.signal);
  giveUp.abort(new Error('gave up'));
  await expect(call).rejects.toThrow('gave up');
});
