import type { Family } from './family.ts';
import type { Provider } from './provider.ts';

export interface ListenOptions {
  /** Calls the listener at once with the present value. */
  readonly immediate?: boolean;
}

/** Reading without watching, from anywhere. */
export interface Reader {
  read<T>(provider: Provider<T>): T;
  /** Ends by the function it answers; ending twice is harmless. */
  listen<T>(
    provider: Provider<T>,
    listener: (value: T, previous: T | undefined) => void,
    options?: ListenOptions,
  ): () => void;
  /** The same for a part of the value: heard only when that part changed. */
  listenTo<T, Part>(
    provider: Provider<T>,
    select: (value: T) => Part,
    listener: (value: Part, previous: Part | undefined) => void,
    options?: ListenOptions,
  ): () => void;
  /** Has it, or every member of a family, computed anew: at once when somebody listens, else when next read. */
  invalidate(target: Provider<never> | Family<never, unknown>): void;
  /** Whether it has been created, without creating it. */
  exists(provider: Provider<never>): boolean;
}

/** What the body of a provider works with. It stays usable after an `await`. */
export interface Ref extends Reader {
  /** Reads, and computes the provider anew when the value, or the part of it, changed. */
  watch<T>(provider: Provider<T>): T;
  watch<T, Part>(provider: Provider<T>, select: (value: T) => Part): Part;
  /** Computes this provider anew. */
  invalidateSelf(): void;
  /** False once a newer run began or the provider was disposed: ask after an `await`. */
  readonly isCurrent: boolean;
  /** Before this run's value is given up: at the next run, or at the end. */
  onDispose(work: () => void): void;
  /** The last listener left. */
  onCancel(work: () => void): void;
  /** A listener came back. */
  onResume(work: () => void): void;
  /** Keeps an `auto` provider although nobody listens, until the answer is called. */
  keepAlive(): () => void;
}
