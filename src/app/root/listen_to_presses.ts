/** Calls the listener at each key, click and touch, also at those that somebody keeps from the rest of the page. */
export function listenToPresses(page: Window, listener: () => void): () => void {
  const events = ['keydown', 'pointerdown'];
  for (const event of events) page.addEventListener(event, listener, { capture: true });
  return () => {
    for (const event of events) page.removeEventListener(event, listener, { capture: true });
  };
}
