/*
 * Tests connectHost against a served host whose services are small fakes or real databases.
 * connectTo serves them and opens a first page; further pages come from its open function, and
 * means lets a test break sockets, hold back reconnection or watch for reloads. The tests follow
 * values, errors, signals and streams across the connection, then what pages see when it breaks,
 * is taken over or meets a restarted host. Everything opened is put on one shared list of
 * cleanups, which is emptied after each test.
 */
import { join } from 'node:path';
import { afterEach, expect, test, vi } from 'vitest';
import { createDatabases } from '../../../host/databases/databases.ts';
import { HostEventHub } from '../../../host/host_event_hub.ts';
import { startServer } from '../../../host/server/server.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { HostError } from '../host/errors.ts';
import type { Host } from '../host/host.ts';
import type { HttpRequest } from '../host/http.ts';
import { registerErrorClass } from '../host/wire/wire_errors.ts';
import { connectHost } from './connect_host.ts';
import type { HostConnection, HostConnectionState } from './connect_host.ts';
import { serveHost } from './testing/serve_host.ts';

const cleanups: (() => unknown)[] = [];

afterEach(async () => {
  // Last in, first out: connections close before the server they talk to, and databases only after
  // both.
  while (cleanups.length > 0) await cleanups.pop()?.();
});

/**
 * Each call of open makes a connection with a page id of its own, so to the host it is another
 * page, although all of them share the same means.
 */
async function connectTo(services: Partial<Host>) {
  const served = await serveHost(services);
  cleanups.push(() => served.close());
  const means = served.enter();
  const open = (): HostConnection => {
    const connection = connectHost(means);
    cleanups.push(() => connection.close());
    return connection;
  };
  const connection = open();
  return { served, means, open, connection, host: connection.host };
}

/**
 * Polls, so it can miss a state that passes quickly; a test that needs every change has to listen
 * instead.
 */
function stateOf(connection: HostConnection, wanted: HostConnectionState): Promise<void> {
  return vi.waitFor(() => expect(connection.state).toBe(wanted));
}

function bytes(...pieces: string[]): ReadableStream<Uint8Array> {
  return new ReadableStream({
    start(controller) {
      for (const piece of pieces) controller.enqueue(new TextEncoder().encode(piece));
      controller.close();
    },
  });
}

/**
 * The send functions in these tests ignore their request, so its address and its limits of 1 ms
 * have no effect on them.
 */
const request: HttpRequest = {
  url: 'http://partner.test/',
  limits: { connectMs: 1, headMs: 1, chunkMs: 1 },
};

/**
 * The name is a field of the instance and not of the prototype, so unpacking has to restore it
 * separately; code and retryAfterMs travel as ordinary fields.
 */
class GuideError extends Error {
  override readonly name = 'GuideError';
  constructor(
    readonly code: string,
    readonly retryAfterMs: number,
    options?: ErrorOptions,
  ) {
    super(`The guide failed: ${code}`, options);
  }
}
// The side that unpacks the error needs this entry; without it the error would arrive as a plain
// Error, and the checks for the class would fail.
registerErrorClass('GuideError', GuideError);

// The first value imitates a tag for bytes inside ordinary data. It has to come back as it was
// instead of being read as an attachment.
test.each([
  ['a text with a tag inside', { $: 'x', deep: [{ $: ['bytes', 'AA=='] }] }],
  ['bytes', { deep: [new Uint8Array([0, 255, 7])] }],
  ['numbers that JSON lacks', [Number.NaN, -Infinity, 1.5]],
  ['nothing at a place of a list', [1, undefined, null]],
  ['nothing at all', undefined],
])('a call carries %s both ways', async (_name, value) => {
  // The job returns what it was given, so its recorded argument shows the way to the host alone,
  // and the result shows both ways.
  const run = vi.fn<Host['jobs']['run']>(async (_job, data) => data);
  const { host } = await connectTo({ jobs: { run } });
  expect(await host.jobs.run('echo', value as never)).toEqual(value);
  expect(run.mock.calls[0]![1]).toEqual(value);
});

test('an error keeps its class, code, fields and cause', async () => {
  const cause = new HostError('DISK_FULL', 'No room');
  const { host } = await connectTo({
    jobs: { run: () => Promise.reject(new GuideError('LATER', 900, { cause })) },
  });
  // The reason is turned into a result so that several checks can look at the same error; a call
  // that succeeds by mistake fails at the first of them.
  const error = await host.jobs.run('guide', null).catch((reason: unknown) => reason);
  expect(error).toBeInstanceOf(GuideError);
  expect(error).toMatchObject({
    code: 'LATER',
    retryAfterMs: 900,
    message: 'The guide failed: LATER',
  });
  expect((error as Error).cause).toBeInstanceOf(HostError);
  expect((error as Error).cause).toMatchObject({ code: 'DISK_FULL', message: 'No room' });
});

test('a call hears its progress in order and ends by its signal, with the reason given', async () => {
  const { host } = await connectTo({
    jobs: {
      run: (_name, _request, options) =>
        new Promise((_resolve, reject) => {
          // Nothing else settles this promise, so the call can end only if the page's signal
          // reaches the job.
          options?.signal?.addEventListener('abort', () => reject(options.signal?.reason as Error));
          for (const step of [1, 2, 3]) options?.onProgress?.(step);
        }),
    },
  });
  const abort = new AbortController();
  const steps: unknown[] = [];
  const running = host.jobs.run('long', null, {
    signal: abort.signal,
    onProgress: (step) => {
      steps.push(step);
      // A reason other than the default AbortError shows that the caller gets the very reason
      // given to abort.
      if (step === 3) abort.abort(new DOMException('Too slow', 'TimeoutError'));
    },
  });
  await expect(running).rejects.toMatchObject({ name: 'TimeoutError', message: 'Too slow' });
  await expect(running).rejects.toBeInstanceOf(DOMException);
  expect(steps).toEqual([1, 2, 3]);
});

test('a job ends with its page, unless it is shared', async () => {
  const signals: (AbortSignal | undefined)[] = [];
  const run: Host['jobs']['run'] = (_name, _request, options) => {
    signals.push(options?.signal);
    // The jobs never finish by themselves, so an aborted signal is the only trace of an end.
    return new Promise(() => undefined);
  };
  const { host, connection } = await connectTo({ jobs: { run } });
  for (const isShared of [false, true]) {
    host.jobs.run('long', null, { isShared }).catch(() => undefined);
  }
  // Both jobs must have started before the page closes. The signals stand in the order of the
  // calls: the job of the page is aborted, and the shared one was given no signal at all.
  await vi.waitFor(() => expect(signals).toHaveLength(2));
  connection.close();
  await vi.waitFor(() =>
    expect(signals.map((signal) => signal?.aborted)).toEqual([true, undefined]),
  );
});

test('a body comes as a stream, and its failure with its own error', async () => {
  // Long enough that the page fetches most of it.
  const words = Array.from({ length: 100 }, (_, index) => `word ${index} `);
  const late = new GuideError('CHUNK_LATE', 5);
  let pieces = 0;
  const failing = new ReadableStream<Uint8Array>({
    // The counter lets 20 pulls deliver 3 bytes each, 60 in all; the next one breaks the stream
    // with the error.
    pull(controller) {
      if (pieces++ < 20) controller.enqueue(new Uint8Array(3));
      else controller.error(late);
    },
  });
  // Handed out one per request: the first send gets the words, the second the failing stream.
  const bodies = [bytes(...words), failing];
  const { host } = await connectTo({
    http: { send: async () => ({ status: 200, url: '', headers: {}, body: bodies.shift()! }) },
  });
  const whole = await host.http.send(request);
  expect(whole.status).toBe(200);
  expect(await new Response(whole.body).text()).toBe(words.join(''));

  const reader = (await host.http.send(request)).body.getReader();
  await expect(
    (async () => {
      // Reads up to the end, so a stream that merely stopped without its error would resolve here
      // and fail the test.
      while (!(await reader.read()).done);
    })(),
  ).rejects.toBeInstanceOf(GuideError);
});

// The counts cover an abort before any byte, after one piece, and after 30 pieces or 3,000,000
// bytes. The body is never closed, so the last read still waits for more when the abort comes.
test.each([0, 1, 30])(
  'aborting after the head closes the body when %i pieces were read',
  async (pieces) => {
    const cancelled = vi.fn<() => void>();
    const body = new ReadableStream<Uint8Array>({
      start(controller) {
        for (let piece = 0; piece < pieces; piece++) controller.enqueue(new Uint8Array(100_000));
      },
      cancel: cancelled,
    });
    const { host } = await connectTo({
      http: { send: async () => ({ status: 200, url: '', headers: {}, body }) },
    });
    const abort = new AbortController();
    const response = await host.http.send(request, abort.signal);
    const reader = response.body.getReader();
    // Counts bytes and not reads, since pieces may arrive cut differently from how they were sent.
    for (let length = 0; length < pieces * 100_000;) length += (await reader.read()).value!.length;
    abort.abort();
    await expect(reader.read()).rejects.toMatchObject({ name: 'AbortError' });
    await vi.waitFor(() => expect(cancelled).toHaveBeenCalled());
  },
);

test('a broken socket fails pending and later calls at once, and comes back by itself', async () => {
  const events = new HostEventHub();
  // This read never settles at first, which keeps the first call pending until the socket breaks.
  const read = vi.fn<(key: string) => Promise<string>>(() => new Promise(() => undefined));
  const { connection, host, means } = await connectTo({
    secrets: { read } as unknown as Host['secrets'],
    listen: events.listen.bind(events),
  });
  const heard: unknown[] = [];
  host.listen('lifecycle', (state) => heard.push(state));
  const states: unknown[] = [];
  let later: Promise<unknown> | undefined;
  connection.listen((state) => {
    states.push(state);
    // Calls from inside the listener, at the moment of the loss. The remote side is disconnected
    // before the listeners hear of it, so this call must fail instead of waiting for the next
    // socket.
    if (state === 'lost') later = host.secrets.read('b').catch((error: unknown) => error);
  });

  const pending = host.secrets.read('a');
  // The call has to be at the host before the socket is cut, or the count of reads below would
  // prove nothing.
  await vi.waitFor(() => expect(read).toHaveBeenCalled());
  means.sockets[0]!.terminate();
  await expect(pending).rejects.toMatchObject({ name: 'HostError', code: 'HOST_LOST' });
  await stateOf(connection, 'connected');
  expect(await later).toMatchObject({ code: 'HOST_LOST' });
  // Only the first call got through: the second failed on the page, and the first wasn't repeated
  // after the reconnection.
  expect(read).toHaveBeenCalledTimes(1);

  read.mockResolvedValue('works again');
  expect(await host.secrets.read('c')).toBe('works again');
  // The listener was registered before the break and must hear the event once, without registering
  // again.
  events.emit('lifecycle', 'resumed');
  await vi.waitFor(() => expect(heard).toEqual(['resumed']));
  // The first "connected" is missing because a connection starts in that state, and only changes
  // are told.
  expect(states).toEqual(['lost', 'connected']);
});

test.each([1, 30])(
  'a broken socket is not the end of a body of which %i pieces were read',
  async (pieces) => {
    const body = new ReadableStream<Uint8Array>({
      start(controller) {
        for (let piece = 0; piece < pieces; piece++) controller.enqueue(new Uint8Array(100_000));
      },
    });
    const { host, means } = await connectTo({
      http: { send: async () => ({ status: 200, url: '', headers: {}, body }) },
    });
    const reader = (await host.http.send(request)).body.getReader();
    for (let length = 0; length < pieces * 100_000;) length += (await reader.read()).value!.length;
    // This read is open while the socket breaks. It has to reject, because a normal end would make
    // a cut body look complete.
    const next = reader.read();
    means.sockets[0]!.terminate();
    await expect(next).rejects.toMatchObject({ code: 'HOST_LOST' });
  },
);

test('a newer page takes over, and the older one says so', async () => {
  const {
    served,
    connection: older,
    open,
  } = await connectTo({
    secrets: { read: async () => 'value' } as unknown as Host['secrets'],
  });
  // Waiting for an answer makes sure that the older page is in before the newer one opens;
  // otherwise their order would be open.
  await older.host.secrets.read('a');
  expect(await open().host.secrets.read('a')).toBe('value');
  await stateOf(older, 'takenOver');
  // A page that was taken over doesn't connect again by itself, so two pages can't keep driving
  // each other out.
  await expect(older.host.secrets.read('a')).rejects.toMatchObject({ code: 'TAKEN_OVER' });
  expect(served.presence).toEqual([true]);
});

test.each(['is still there', 'left again'])(
  'a page that comes back to find that a newer one %s disturbs nothing',
  async (newerPage) => {
    const { connection, means, open, served } = await connectTo({
      secrets: { read: async () => 'value' } as unknown as Host['secrets'],
    });
    await connection.host.secrets.read('a');
    let comeBack: (() => void) | undefined;
    // Holds the reconnection until the test calls comeBack. It must be in place before the socket
    // breaks, because the page starts waiting as soon as it notices.
    means.wait = () => new Promise((resolve) => (comeBack = resolve));
    const reload = vi.spyOn(means, 'reload');
    means.sockets[0]!.terminate();
    await stateOf(connection, 'lost');

    const newer = open();
    await newer.host.secrets.read('a');
    if (newerPage === 'left again') {
      newer.close();
      // The host must have noticed that the newer page left before the older one returns, or this
      // would be the other case.
      await vi.waitFor(() => expect(served.presence.at(-1)).toBe(false));
      comeBack?.();
      // What it had open is gone, and what it remembers may be old.
      await vi.waitFor(() => expect(reload).toHaveBeenCalled());
    } else {
      comeBack?.();
      await stateOf(connection, 'takenOver');
      expect(await newer.host.secrets.read('a')).toBe('value');
    }
  },
);

test('a page that its restarted host no longer knows shows what that host answers', async () => {
  const { connection, means, served } = await connectTo({});
  const reload = vi.spyOn(means, 'reload');
  await served.server.close();
  await stateOf(connection, 'lost');
  // While no host answers, the page only goes on trying; a reload now would find nothing to load.
  expect(reload).not.toHaveBeenCalled();
  // The same port lets the waiting page reach the new server, which has never seen it. Its
  // refusal, a status of 403, is what makes the page reload.
  const restarted = await startServer({ pageFolder: '', port: served.server.port });
  cleanups.push(() => restarted.close());
  await vi.waitFor(() => expect(reload).toHaveBeenCalledOnce());
});

/**
 * Stops in the middle of a transaction, with a table that is saved and a row that isn't. The
 * databases are returned too, so that a test can ask them without going through a page.
 */
async function connectToDatabase() {
  const folder = await temporaryFolder();
  const databases = await createDatabases({ support: folder, temporary: folder });
  cleanups.push(() => databases.close());
  const connected = await connectTo({ databases });
  const path = join(folder, 'saved.db');
  const handle = await connected.host.databases.open(path);
  await connected.host.databases.execute(handle, { sql: 'CREATE TABLE saved (name TEXT)' });
  const transaction = await connected.host.databases.begin(handle);
  const insert = { sql: "INSERT INTO saved VALUES ('half')" };
  await connected.host.databases.execute(handle, insert, transaction);
  return { ...connected, databases, path, handle };
}

// In the second case the first page isn't closed; opening the next one is what ends it.
test.each(['is closed', 'is replaced'])(
  'a page that %s inside a transaction leaves nothing written, locked or open',
  async (end) => {
    const { databases, path, handle, connection, open } = await connectToDatabase();
    if (end === 'is closed') connection.close();
    const next = open().host.databases;
    const again = await next.open(path);
    // Beginning anew shows that the old transaction holds no lock, and the empty result that its
    // row was rolled back.
    const free = await next.begin(again);
    expect(await next.query(again, { sql: 'SELECT name FROM saved' }, free)).toEqual([]);
    await next.commit(again, free);
    // Asks the databases directly with the handle of the first page, which must have been closed
    // along with it.
    await expect(databases.query(handle, { sql: 'SELECT 1' })).rejects.toThrow();
  },
);

test('a page whose socket broke loses its transaction and finds its database again', async () => {
  const { handle, host, means, connection } = await connectToDatabase();
  // Listens before the socket is cut. Polling for "connected" could succeed at once, with the
  // state from before the break.
  const back = new Promise<void>((resolve) => {
    connection.listen((state) => state === 'connected' && resolve());
  });
  means.sockets[0]!.terminate();
  await back;
  // The handle from before the break still works, unlike the transaction: the page didn't open its
  // database again.
  const free = await host.databases.begin(handle);
  expect(await host.databases.query(handle, { sql: 'SELECT name FROM saved' }, free)).toEqual([]);
});
