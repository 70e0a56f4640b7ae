import type { Ref } from './ref.ts';

/** One computation of a provider's value. What comes after a newer one began is dropped. */
export interface Run<T> {
  /** What is computed: under the name of another provider, when it takes its place. */
  readonly provider: Provider<T>;
  readonly ref: Ref;
  readonly isCurrent: boolean;
  /** The value as it stands: that of the run before until this one sets its own. */
  readonly state: T | undefined;
  set(value: T): void;
  /** The work goes on after `start`: the provider is not disposed before it ends. */
  begin(): () => void;
  fail(error: unknown): void;
}

export interface ProviderOptions<T> {
  /** Disposed when nothing listens any more; without it a provider lives as long as its container. */
  readonly auto?: boolean;
  /** Tells when a new value is no change; identity by default. */
  equals?(a: T, b: T): boolean;
}

export interface ProviderGroup {
  /** For reports of failures. */
  name?: string;
}

/** A value that others read and watch, created when first read. */
export interface Provider<T> {
  /** Providers of one family share it; otherwise it is the provider itself. */
  readonly group: ProviderGroup;
  readonly key: string;
  /** What a family was asked for to get this member. */
  readonly argument?: unknown;
  readonly options: ProviderOptions<T>;
  start(run: Run<T>): void;
}

export class BasicProvider<T> implements Provider<T> {
  group: ProviderGroup = this;
  name?: string;
  key = '';
  argument?: unknown;

  constructor(
    readonly start: (run: Run<T>) => void,
    readonly options: ProviderOptions<T> = {},
  ) {}
}

export function provider<T>(
  build: (ref: Ref) => T,
  options?: ProviderOptions<T>,
): BasicProvider<T> {
  return new BasicProvider((run) => run.set(build(run.ref)), options);
}
