/*
 * Carries JSON messages between the host and a browser over a pair of streams, with a null
 * character after each message. A call to send takes the next number, keeps its promise's
 * callbacks in a map under that number and writes. The reading side cuts the incoming text into
 * messages, emits those that name a method, and settles the promise that waits under the same
 * number. When the incoming stream closes, waiting calls are rejected and later ones are refused
 * without a write.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';

const END_OF_MESSAGE = '\0';

/** What the browser tells unasked, as far as we listen. */
interface BrowserEvents {
  readonly 'Target.targetCreated': { readonly targetInfo: { targetId: string; type: string } };
  readonly 'Target.targetDestroyed': { readonly targetId: string };
  readonly 'Target.targetCrashed': { readonly targetId: string };
  readonly 'Page.domContentEventFired': object;
  readonly 'Runtime.bindingCalled': { readonly name: string; readonly payload: string };
}

interface Answer {
  readonly resolve: (result: never) => void;
  readonly reject: (error: Error) => void;
}

interface Message {
  readonly id?: number;
  readonly method?: string;
  readonly params?: unknown;
  readonly result?: unknown;
  readonly error?: { readonly message: string };
}

/** Speaks with a browser that we started over two pipes that nobody else can open. */
export class DebuggingPipe {
  private readonly events = new EventEmitter();
  private readonly waiting = new Map<number, Answer>();
  private lastId = 0;
  /**
   * The beginning of a message whose end has not arrived: a chunk may stop anywhere.
   */
  private rest = '';
  private isClosed = false;

  constructor(
    private readonly toBrowser: Writable,
    fromBrowser: Readable,
  ) {
    // The decoder holds back a character whose bytes are split between two chunks, which decoding
    // chunk by chunk would garble.
    fromBrowser.setEncoding('utf8');
    fromBrowser.on('data', (text: string) => this.read(text));
    fromBrowser.on('close', () => this.end());
    // A browser that ends breaks its pipes; "close" says so.
    fromBrowser.on('error', () => {});
    toBrowser.on('error', () => {});
  }

  send<Result = unknown>(method: string, params: object = {}, sessionId?: string): Promise<Result> {
    if (this.isClosed) return Promise.reject(new Error('The window is closed.'));
    const id = ++this.lastId;
    return new Promise<Result>((resolve, reject) => {
      // Stored before the write, so that the answer finds its entry however soon it comes.
      this.waiting.set(id, { resolve, reject });
      this.toBrowser.write(JSON.stringify({ id, method, params, sessionId }) + END_OF_MESSAGE);
    });
  }

  on<Name extends keyof BrowserEvents>(
    method: Name,
    listener: (params: BrowserEvents[Name]) => void,
  ): void {
    this.events.on(method, listener);
  }

  private read(text: string): void {
    const messages = (this.rest + text).split(END_OF_MESSAGE);
    // With '{"id"' left over and ':1}\0{"me' arriving, '{"id":1}' is received and '{"me' is kept.
    // A chunk that ends with the null character leaves an empty rest.
    this.rest = messages.pop() ?? '';
    for (const message of messages) this.receive(JSON.parse(message) as Message);
  }

  private receive({ id, method, params, result, error }: Message): void {
    if (method !== undefined) this.events.emit(method, params);
    const answer = id === undefined ? undefined : this.waiting.get(id);
    if (id === undefined || !answer) return;
    this.waiting.delete(id);
    if (error) answer.reject(new Error(error.message));
    else answer.resolve(result as never);
  }

  private end(): void {
    this.isClosed = true;
    // The flag is set first, so no new call can enter the map once the waiting ones are rejected.
    for (const answer of this.waiting.values()) answer.reject(new Error('The window is closed.'));
    this.waiting.clear();
  }
}
