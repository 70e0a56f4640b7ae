const lastWork = new Map<string, Promise<unknown>>();

/** Runs all work under one key in the order it was asked for; a failure delays nobody. */
export async function runAlone<T>(key: string, work: () => Promise<T>): Promise<T> {
  const result = (lastWork.get(key) ?? Promise.resolve()).then(work);
  const end = result.catch(() => undefined);
  lastWork.set(key, end);
  try {
    return await result;
  } finally {
    if (lastWork.get(key) === end) lastWork.delete(key);
  }
}
