import { createBirpc } from 'birpc';
import type { BirpcReturn } from 'birpc';
import { throwLater } from '../throw_later.ts';
import { packError, unpackError } from './wire_errors.ts';
import type { WireError } from './wire_errors.ts';
import { isRecord } from './wire_message.ts';
import { packParts, unpackParts } from './wire_parts.ts';
import type { Packed, Part } from './wire_parts.ts';
import { OutgoingStreams, remoteStream } from './wire_streams.ts';
import type { StreamSource } from './wire_streams.ts';

/** By then a short stream is over; a request of its own takes as long as these do. */
const PIECES_BY_CALL = 8;

/** What carries the messages: a socket or a `MessagePort`. They are as a structured clone takes them. */
export interface WireChannel {
  post(message: unknown): void;
  on(listener: (message: unknown) => void): void;
}

export interface WireOptions {
  /** Answers the calls of the other side. */
  answer?(name: string, values: readonly unknown[]): unknown;
  /** Hears what the other side tells without waiting for an answer. */
  hear?(name: string, value: unknown): void;
  /** Where the other side can fetch a stream that would be slow in messages. */
  streamAddress?(stream: number): string;
  /** Opens such an address. */
  openAddress?(address: string): StreamSource;
}

/** What each side offers the other; one-way messages keep their order with calls and answers. */
interface Peer {
  call(name: string, packed: Packed): Promise<Packed>;
  tell(name: string, value: unknown): void;
  abort(signal: number, reason: WireError): void;
  callBack(callback: number, packed: Packed): void;
  readStream(stream: number): Promise<Uint8Array | undefined>;
  cancelStream(stream: number): void;
}

type Callback = (...values: unknown[]) => void;
type Undo = () => void;

/**
 * One end of the border between the app and its host: calls and one-way messages, both ways. A call
 * waits as long as its answer takes, or until the wire is closed.
 */
export class Wire {
  /** Streams among our answers, until the other side has read or cancelled them. */
  readonly streams = new OutgoingStreams();
  private readonly peer: BirpcReturn<Peer, Peer, false>;
  private readonly callbacks = new Map<number, Callback>();
  private readonly aborts = new Map<number, AbortController>();
  private nextPart = 1;
  private closedBy: (() => Error) | undefined;

  constructor(
    channel: WireChannel,
    private readonly options: WireOptions = {},
  ) {
    this.peer = createBirpc<Peer, Peer, false>(this.offer(), {
      post: (message) => channel.post(message),
      on: (receive: (message: unknown) => void) =>
        channel.on((message) => {
          if (!this.closedBy && isRecord(message)) receive(message);
        }),
      serialize: packFailure,
      deserialize: unpackFailure,
      // A failure in a function's answer is sent instead of it; one in our own call is thrown there.
      onGeneralError: (_error, functionName) => functionName !== undefined,
      bind: 'functions',
      proxify: false,
      timeout: -1,
    });
  }

  async call(name: string, values: readonly unknown[]): Promise<unknown> {
    if (this.closedBy) throw this.closedBy();
    const ends: Undo[] = [];
    const signals: AbortSignal[] = [];
    try {
      const packed = packParts(values, (value) => {
        if (value instanceof AbortSignal) signals.push(value);
        return this.packArgument(value, ends);
      });
      const answer = await this.peer.$call('call', name, packed);
      const [result] = unpackParts(answer, (part) => this.unpackResult(part, signals[0]));
      return result;
    } finally {
      for (const end of ends) end();
    }
  }

  tell(name: string, value: unknown): void {
    this.send('tell', name, value);
  }

  /** Fails every pending and later call, and ends what the other side left running here. */
  close(reason: () => Error): void {
    if (this.closedBy) return;
    this.closedBy = reason;
    void this.peer.$rejectPendingCalls(({ reject }) => reject(reason()));
    this.peer.$close();
    for (const abort of this.aborts.values()) abort.abort();
    this.streams.cancelAll();
  }

  private offer(): Peer {
    return {
      call: (name, packed) => this.answerCall(name, packed),
      tell: (name, value) => this.options.hear?.(name, value),
      abort: (signal, reason) => this.aborts.get(signal)?.abort(unpackError(reason)),
      callBack: (callback, packed) => {
        this.callbacks.get(callback)?.(...unpackParts(packed, (part) => this.unpackResult(part)));
      },
      readStream: (stream) => this.streams.read(stream),
      cancelStream: (stream) => this.streams.cancel(stream),
    };
  }

  private async answerCall(name: string, packed: Packed): Promise<Packed> {
    const ends: Undo[] = [];
    try {
      const values = unpackParts(packed, (part) => this.unpackArgument(part, ends));
      const result = await this.options.answer?.(name, values);
      const answer = packParts([result], (value) => this.packResult(value));
      if (this.closedBy) this.streams.cancelAll();
      return answer;
    } finally {
      for (const end of ends) end();
    }
  }

  private packArgument(value: unknown, ends: Undo[]): Part | undefined {
    if (value instanceof AbortSignal) {
      value.throwIfAborted();
      const signal = this.nextPart++;
      const tell = (): void => this.send('abort', signal, packError(value.reason));
      value.addEventListener('abort', tell);
      ends.push(() => value.removeEventListener('abort', tell));
      return { kind: 'signal', id: signal };
    }
    if (typeof value === 'function') {
      const callback = this.nextPart++;
      this.callbacks.set(callback, value as Callback);
      ends.push(() => this.callbacks.delete(callback));
      return { kind: 'callback', id: callback };
    }
    return this.packResult(value);
  }

  private unpackArgument(part: Part, ends: Undo[]): unknown {
    if (part.kind === 'signal') {
      const abort = new AbortController();
      this.aborts.set(part.id, abort);
      ends.push(() => this.aborts.delete(part.id));
      return abort.signal;
    }
    if (part.kind === 'callback') {
      return (...values: unknown[]) => {
        const packed = packParts(values, (value) => this.packResult(value));
        this.send('callBack', part.id, packed);
      };
    }
    return this.unpackResult(part);
  }

  private packResult(value: unknown): Part | undefined {
    if (value instanceof Error) return { kind: 'error', error: packError(value) };
    if (!(value instanceof ReadableStream)) return undefined;
    const id = this.streams.add(value as ReadableStream<Uint8Array>);
    const address = this.options.streamAddress?.(id);
    return { kind: 'stream', id, ...(address !== undefined && { address }) };
  }

  private unpackResult(part: Part, signal?: AbortSignal): unknown {
    if (part.kind === 'error') return unpackError(part.error);
    if (part.kind === 'stream') return remoteStream(this.sourceOf(part), signal);
    throw new TypeError(`A ${part.kind} can only be an argument`);
  }

  private sourceOf({ id, address }: Extract<Part, { kind: 'stream' }>): StreamSource {
    const readByCall = (): Promise<Uint8Array | undefined> => {
      if (this.closedBy) return Promise.reject(this.closedBy());
      return this.peer.$call('readStream', id);
    };
    const fetched = address === undefined ? undefined : this.options.openAddress?.(address);
    let pieces = 0;
    return {
      read: async () => {
        if (!fetched || pieces++ < PIECES_BY_CALL) return readByCall();
        try {
          return await fetched.read();
        } catch (error) {
          // The connection only says that it broke; the other side knows why.
          await readByCall();
          throw error;
        }
      },
      cancel: () => {
        fetched?.cancel();
        this.send('cancelStream', id);
      },
    };
  }

  private send<Name extends keyof Peer>(name: Name, ...values: Parameters<Peer[Name]>): void {
    if (this.closedBy) return;
    // What can't be sent is a fault of whoever sent it, and must not pass unseen.
    this.peer.$callEvent(name, ...values).catch(throwLater);
  }
}

interface Failure {
  readonly e?: unknown;
}

function packFailure(message: Failure): unknown {
  return message.e === undefined ? message : { ...message, e: packError(message.e) };
}

function unpackFailure(message: Failure): unknown {
  return message.e === undefined ? message : { ...message, e: unpackError(message.e as WireError) };
}
