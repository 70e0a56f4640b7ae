/** Makes an error known to everybody without ending the work in which it came up. */
export function throwLater(error: unknown): void {
  queueMicrotask(() => {
    throw error;
  });
}
