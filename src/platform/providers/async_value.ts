/**
 * What an asynchronous provider knows. Three facts, each on its own: a reload keeps the value, and a
 * failed reload keeps it beside the error.
 */
export class AsyncValue<T> {
  private constructor(
    readonly isLoading: boolean,
    readonly hasValue: boolean,
    /** As last known, also while loading or after an error. */
    readonly value: T | undefined,
    readonly hasError: boolean,
    readonly error: unknown,
    /** Ends with what the running work, or the next one, brings. */
    readonly future: Promise<T>,
  ) {}

  static loading<T>(future: Promise<T>, previous?: AsyncValue<T>): AsyncValue<T> {
    return new AsyncValue(
      true,
      previous?.hasValue ?? false,
      previous?.value,
      previous?.hasError ?? false,
      previous?.error,
      future,
    );
  }

  static data<T>(value: T, future: Promise<T> = Promise.resolve(value)): AsyncValue<T> {
    return new AsyncValue(false, true, value, false, undefined, future);
  }

  static failed<T>(error: unknown, future?: Promise<T>, previous?: AsyncValue<T>): AsyncValue<T> {
    const failure = future ?? Promise.reject<T>(error);
    // Whoever awaits it still hears of it; nobody has to.
    failure.catch(() => undefined);
    return new AsyncValue(
      false,
      previous?.hasValue ?? false,
      previous?.value,
      true,
      error,
      failure,
    );
  }

  map<Other>(change: (value: T) => Other): AsyncValue<Other> {
    const future = this.future.then(change);
    future.catch(() => undefined);
    return new AsyncValue(
      this.isLoading,
      this.hasValue,
      this.hasValue ? change(this.value as T) : undefined,
      this.hasError,
      this.error,
      future,
    );
  }
}
