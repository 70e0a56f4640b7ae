import {
  MPV_FORMAT_STRING,
  MpvEventId,
  readEvent,
  readProperty,
  type Libmpv,
  type MpvEvent,
  type Pointer,
} from './libmpv.ts';

/** Long enough to cost nothing; a new event ends the wait at once. */
const WAIT_SECONDS = 60;

type Reader<Value> = (event: MpvEvent) => Value;

interface MpvListener {
  onEvent(event: MpvEvent): void;
  /** All events so far have been told. */
  onCaughtUp(): void;
}

/**
 * One core of libmpv. Its calls never block this process: libmpv's threads call back into it, and
 * would wait for ever.
 */
export class MpvCore {
  readonly handle: Pointer;
  private readonly questions = new Map<number, (event: MpvEvent) => void>();
  private lastQuestion = 0;

  constructor(
    readonly libmpv: Libmpv,
    options: Readonly<Record<string, string>>,
    private readonly listener: MpvListener,
  ) {
    const handle = libmpv.create();
    if (handle === null) throw new Error('libmpv could not be started');
    this.handle = handle;
    // A libmpv that does not know one of them does without.
    for (const [name, value] of Object.entries(options)) libmpv.setOption(handle, name, value);
    const code = libmpv.initialize(handle);
    if (code < 0) throw new Error(`libmpv could not be started: ${libmpv.errorText(code)}`);
    libmpv.requestLog(handle, 'warn');
    this.listen();
  }

  command(words: readonly string[]): Promise<void>;
  command<Value>(words: readonly string[], read: Reader<Value>): Promise<Value>;
  command(words: readonly string[], read: Reader<unknown> = () => undefined): Promise<unknown> {
    return this.ask(
      words[0] ?? '',
      (question) => this.libmpv.command(this.handle, question, [...words, null]),
      read,
    );
  }

  setProperty(name: string, value: string): Promise<void> {
    return this.ask(
      name,
      (question) =>
        this.libmpv.setProperty(this.handle, question, name, MPV_FORMAT_STRING, [value]),
      () => undefined,
    );
  }

  async getProperty(name: string): Promise<string | undefined> {
    try {
      return await this.ask(
        name,
        (question) => this.libmpv.getProperty(this.handle, question, name, MPV_FORMAT_STRING),
        ({ data }) => (data === null ? undefined : readProperty(data).text),
      );
    } catch {
      // "Not available" is an error to libmpv; to everybody else it is a property without a value.
      return undefined;
    }
  }

  /** Changes come as events that carry the mark, first of all the present value. */
  observe(mark: number, names: readonly string[]): void {
    for (const name of names) this.libmpv.observe(this.handle, mark, name, MPV_FORMAT_STRING);
  }

  unobserve(mark: number): void {
    this.libmpv.unobserve(this.handle, mark);
  }

  private ask<Value>(
    subject: string,
    send: (question: number) => number,
    read: Reader<Value>,
  ): Promise<Value> {
    return new Promise((resolve, reject) => {
      const question = ++this.lastQuestion;
      const fail = (code: number): void =>
        reject(new Error(`libmpv refused "${subject}": ${this.libmpv.errorText(code)}`));
      this.questions.set(question, (event) =>
        event.error < 0 ? fail(event.error) : resolve(read(event)),
      );
      const code = send(question);
      if (code >= 0) return;
      this.questions.delete(question);
      fail(code);
    });
  }

  private listen(): void {
    this.libmpv.waitEvent.async(this.handle, WAIT_SECONDS, (error: unknown, first) => {
      if (error) throw error;
      // An event is gone as soon as the next one is asked for.
      let event = readEvent(first);
      while (event.event_id !== MpvEventId.none) {
        this.dispatch(event);
        event = readEvent(this.libmpv.waitEvent(this.handle, 0));
      }
      this.listener.onCaughtUp();
      this.listen();
    });
  }

  private dispatch(event: MpvEvent): void {
    switch (event.event_id) {
      case MpvEventId.commandReply:
      case MpvEventId.setPropertyReply:
      case MpvEventId.getPropertyReply: {
        const id = Number(event.reply_userdata);
        const answer = this.questions.get(id);
        this.questions.delete(id);
        answer?.(event);
        break;
      }
      default:
        this.listener.onEvent(event);
    }
  }
}
