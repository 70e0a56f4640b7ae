import { createContext, useContext } from 'react';

/** Who wants the TV shell to be black behind its pages, as a running channel does. */
export class TvShellLayerRequests {
  private readonly owners = new Set<object>();
  private readonly listeners = new Set<() => void>();

  get isEmpty(): boolean {
    return this.owners.size === 0;
  }

  add(owner: object): void {
    this.change(() => this.owners.add(owner));
  }

  remove(owner: object): void {
    this.change(() => this.owners.delete(owner));
  }

  readonly subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  private change(action: () => void): void {
    const wasEmpty = this.isEmpty;
    action();
    if (this.isEmpty === wasEmpty) return;
    for (const listener of this.listeners) listener();
  }
}

export const TvShellKeySetScope = createContext<TvShellLayerRequests | undefined>(undefined);

/** None outside of the TV's shell. */
export function useTvShellLayerRequests(): TvShellLayerRequests | undefined {
  return useContext(TvShellKeySetScope);
}
