import type { Host } from '../../src/platform/host/host.ts';

type End = (host: Host) => Promise<void>;

interface Opening {
  readonly key: string;
  readonly end: End;
}

/** Calls that open something, and how it is given back when nobody is left to do so. */
const opens: Readonly<Record<string, (values: readonly unknown[], result: unknown) => Opening>> = {
  'databases.open': (_values, handle) => ({
    key: `database ${Number(handle)}`,
    end: (host) => host.databases.close(Number(handle)),
  }),
  'databases.begin': ([handle], transaction) => ({
    key: `transaction ${Number(handle)} ${Number(transaction)}`,
    end: (host) => host.databases.rollback(Number(handle), Number(transaction)),
  }),
  'media.create': (_values, player) => ({
    key: `player ${Number(player)}`,
    end: (host) => host.media.dispose(Number(player)),
  }),
  'window.keepScreenOn': () => ({
    key: 'screen',
    end: (host) => host.window.keepScreenOn(false),
  }),
};

const closes: Readonly<Record<string, (values: readonly unknown[]) => string>> = {
  'databases.close': ([handle]) => `database ${Number(handle)}`,
  'databases.commit': ([handle, transaction]) =>
    `transaction ${Number(handle)} ${Number(transaction)}`,
  'databases.rollback': ([handle, transaction]) =>
    `transaction ${Number(handle)} ${Number(transaction)}`,
  'media.dispose': ([player]) => `player ${Number(player)}`,
};

/** What one user of a host has open, so that it can be given back when that user is gone. */
export class Openings {
  private readonly open = new Map<string, End>();
  private ending: Promise<void> | undefined;

  constructor(private readonly host: Host) {}

  /** Told of each call that succeeded; one that opened something too late is undone at once. */
  async note(call: string, values: readonly unknown[], result: unknown): Promise<void> {
    const closed = closes[call]?.(values);
    if (closed !== undefined) this.open.delete(closed);
    const opening = opens[call]?.(values, result);
    if (!opening) return;
    if (this.ending) await this.give(opening.end);
    else this.open.set(opening.key, opening.end);
  }

  end(): Promise<void> {
    this.ending ??= this.endAll();
    return this.ending;
  }

  private async endAll(): Promise<void> {
    // The latest first: a transaction ends before the handle it runs on.
    for (const end of [...this.open.values()].toReversed()) await this.give(end);
    this.open.clear();
  }

  private async give(end: End): Promise<void> {
    try {
      await end(this.host);
    } catch {
      // It ended by itself in the meantime, which is all that is wanted.
    }
  }
}
