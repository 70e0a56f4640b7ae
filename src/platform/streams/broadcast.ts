/** Events for whoever listens at that moment; nothing is kept for later listeners. */
export class Broadcast<Event = void> {
  private readonly listeners = new Set<(event: Event) => void>();

  /** Else there is no need to find out what to tell. */
  get isHeard(): boolean {
    return this.listeners.size > 0;
  }

  /** The answer ends it; ending twice is harmless. */
  listen(listener: (event: Event) => void): () => void {
    const entry = (event: Event): void => listener(event);
    this.listeners.add(entry);
    return () => this.listeners.delete(entry);
  }

  /** Listeners run after the sender's own step, so that a failing one disturbs nobody. */
  send(event: Event): void {
    for (const listener of this.listeners) {
      queueMicrotask(() => {
        if (this.listeners.has(listener)) listener(event);
      });
    }
  }
}
