/*
 * Keeps the media engine in a child process and passes calls to it over IPC. Each call but one
 * first awaits the shared promise of a running engine, which starts a process when there is none.
 * When a running process is lost, that promise is dropped and the failure is told for the current
 * opening; the properties set so far are given to the next process. Handlers compare processes
 * before they touch this state, since one that was replaced may still report its exit.
 */
import { fork, type ChildProcess } from 'node:child_process';
import { createBirpc, type BirpcReturn } from 'birpc';
import { HostError } from '../../src/platform/host/errors.ts';
import type { MediaNews, MediaOpening } from '../../src/platform/host/media.ts';
import { builtProgram } from '../built_program.ts';
import { PageAccess } from '../server/page_access.ts';
import type { EngineCalls, EngineEvents, EngineSetup } from './engine_calls.ts';

interface RunningEngine {
  readonly calls: BirpcReturn<EngineCalls, EngineEvents>;
  readonly picturePort: number | undefined;
}

/** A player that outlives its process: when that is lost, the next call starts another one. */
export class EngineProcess {
  /**
   * Shared by all callers, so that calls at the same time start one process and not several.
   */
  private engine: Promise<RunningEngine> | undefined;
  private process: ChildProcess | undefined;
  /**
   * Holds only what an engine has accepted, as a refused value would make each later start fail.
   */
  private readonly properties = new Map<string, string>();
  private opening = 0;
  private hasEnded = false;

  constructor(
    private readonly setup: EngineSetup,
    private readonly tell: (opening: number, news: MediaNews) => void,
  ) {}

  run(): Promise<RunningEngine> {
    this.engine ??= this.start();
    return this.engine;
  }

  async open(opening: MediaOpening): Promise<void> {
    // Noted before any waiting, so that a loss during the call is told for this opening and not
    // for the last one.
    this.opening = opening.number;
    const { calls } = await this.run();
    await calls.open(opening).catch(refuse);
  }

  async chooseTracks(opening: number, options: Readonly<Record<string, string>>): Promise<void> {
    const { calls } = await this.run();
    await calls.chooseTracks(opening, options).catch(refuse);
  }

  async command(words: readonly string[]): Promise<void> {
    const { calls } = await this.run();
    await calls.command(words).catch(refuse);
  }

  async setProperty(name: string, value: string): Promise<void> {
    const { calls } = await this.run();
    await calls.setProperty(name, value).catch(refuse);
    this.properties.set(name, value);
  }

  async getProperty(name: string): Promise<string | undefined> {
    const { calls } = await this.run();
    return calls.getProperty(name).catch(refuse);
  }

  /** One that was lost lacks nothing, and isn't started for the answer. */
  async lacksData(): Promise<boolean> {
    try {
      // No engine gives undefined and so false; a failed start or a lost process ends in the
      // catch.
      return (await (await this.engine)?.calls.lacksData()) ?? false;
    } catch {
      return false;
    }
  }

  async pictures(): Promise<string> {
    const { picturePort } = await this.run();
    const { keys } = this.setup;
    if (!keys || !picturePort) throw new HostError('NOT_SUPPORTED', 'No page may see pictures');
    return `${new PageAccess(keys).originAt(picturePort)}/pictures`;
  }

  /** The next call starts another process, with the properties kept. */
  restart(): void {
    // The exit comes later, when this process is no longer the current one, so no failure is told
    // for it.
    this.process?.kill('SIGKILL');
    this.process = undefined;
    this.engine = undefined;
  }

  /** Done when the process is gone, and with it its connections. */
  async end(): Promise<void> {
    // Set before the kill, so that the exit isn't told as a failure.
    this.hasEnded = true;
    const { process } = this;
    if (!process || process.exitCode !== null || process.signalCode !== null) return;
    await new Promise<unknown>((resolve) => {
      process.once('exit', resolve);
      process.kill('SIGKILL');
    });
  }

  private async start(): Promise<RunningEngine> {
    // With no execArgv the child doesn't inherit the Node flags of this process. Advanced
    // serialization carries more than JSON does, such as typed arrays and undefined.
    const process = fork(builtProgram('media_engine'), {
      execArgv: [],
      serialization: 'advanced',
      // Sound libraries write a page about each missing card.
      stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
    });
    this.process = process;
    const calls = createBirpc<EngineCalls, EngineEvents>(
      { happened: (opening, news) => this.tell(opening, news) },
      {
        post: (message) => process.connected && process.send(message as object),
        on: (listener) => process.on('message', listener),
        timeout: -1,
      },
    );
    // Calls have no time limit, so those still pending when the process ends would wait forever
    // without this.
    const close = (): void => calls.$close(new HostError('MEDIA_FAILED', 'The media engine ended'));
    process.once('exit', close);
    // Also told when a message meets a process that is just ending.
    process.on('error', close);
    try {
      const picturePort = await calls.start(this.setup);
      // Set before the shared promise resolves, and so before the call that caused the start is
      // sent.
      for (const [name, value] of this.properties) await calls.setProperty(name, value);
      // Only a process that got this far is told as lost; an earlier end rejects a call above and
      // goes to the catch.
      process.once('exit', () => this.lose(process));
      return { calls, picturePort };
    } catch (error) {
      // Lets the next call try again instead of getting the same rejection. After a restart the
      // promise may be that of a newer process and must stay.
      if (this.process === process) this.engine = undefined;
      process.kill('SIGKILL');
      return refuse(error);
    }
  }

  private lose(process: ChildProcess): void {
    if (this.process !== process) return;
    this.engine = undefined;
    if (this.hasEnded) return;
    const reason = 'The process of the media engine ended';
    this.tell(this.opening, { kind: 'failed', code: 'ENGINE_FAILED', reason });
  }
}

/**
 * Passes a HostError on as it is and wraps anything else as MEDIA_FAILED, with the first error as
 * its cause.
 */
function refuse(error: unknown): never {
  if (error instanceof HostError) throw error;
  const message = error instanceof Error ? error.message : String(error);
  throw new HostError('MEDIA_FAILED', message, { cause: error });
}
