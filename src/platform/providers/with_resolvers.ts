export interface Outcome<T> {
  readonly resolve: (value: T) => void;
  readonly reject: (error: unknown) => void;
}

/** A promise with its outcome in our hands; Node 20 has no way of its own to make one. */
export function withResolvers<T>(): Outcome<T> & { readonly promise: Promise<T> } {
  let outcome!: Outcome<T>;
  const promise = new Promise<T>((resolve, reject) => {
    outcome = { resolve, reject };
  });
  return { promise, ...outcome };
}
