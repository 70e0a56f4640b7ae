/** Comes round with every turn of the event loop; what takes long in between was a task. */
export function watchTasks(): { end(): number } {
  let last = performance.now();
  let longest = 0;
  let next: NodeJS.Immediate;
  const look = (): void => {
    const now = performance.now();
    longest = Math.max(longest, now - last);
    last = now;
    next = setImmediate(look);
  };
  next = setImmediate(look);
  return {
    end() {
      clearImmediate(next);
      return Math.max(longest, performance.now() - last);
    },
  };
}
