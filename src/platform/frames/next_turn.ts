/**
 * Lets everything else that waits for the event loop go first. A timer would take milliseconds, and in
 * a hidden window up to a minute.
 */
export function nextTurn(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.addEventListener('message', () => {
      port1.close();
      resolve();
    });
    port1.start();
    port2.postMessage(undefined);
  });
}
