import { Notifier } from './providers.ts';

/** Things that are under way, by their ids. */
export class IdSetNotifier extends Notifier<ReadonlySet<string>> {
  build(): ReadonlySet<string> {
    return new Set();
  }

  add(id: string): void {
    this.state = new Set(this.state).add(id);
  }

  remove(id: string): void {
    this.state = new Set([...this.state].filter((other) => other !== id));
  }
}
