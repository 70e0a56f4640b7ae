import type { Host } from '../../src/platform/host/host.ts';

type End = (host: Host) => Promise<void>;
type Values = readonly unknown[];

const databaseKey = (handle: unknown): string => `database ${Number(handle)}`;
const transactionKey = (handle: unknown, transaction: unknown): string =>
  `transaction ${Number(handle)} ${Number(transaction)}`;
const playerKey = (player: unknown): string => `player ${Number(player)}`;

/** Calls that open something, and how it is given back when nobody is left to do so. */
const opens: Readonly<Record<string, (values: Values, result: unknown) => [string, End]>> = {
  'databases.open': (_values, handle) => [
    databaseKey(handle),
    (host) => host.databases.close(Number(handle)),
  ],
  'databases.begin': ([handle], transaction) => [
    transactionKey(handle, transaction),
    (host) => host.databases.rollback(Number(handle), Number(transaction)),
  ],
  'media.create': (_values, player) => [
    playerKey(player),
    (host) => host.media.dispose(Number(player)),
  ],
  'window.keepScreenOn': () => ['screen', (host) => host.window.keepScreenOn(false)],
};

const closes: Readonly<Record<string, (values: Values) => string>> = {
  'databases.close': ([handle]) => databaseKey(handle),
  'databases.commit': ([handle, transaction]) => transactionKey(handle, transaction),
  'databases.rollback': ([handle, transaction]) => transactionKey(handle, transaction),
  'media.dispose': ([player]) => playerKey(player),
};

/** What one user of a host has open, so that it can be given back when that user is gone. */
export class Openings {
  private readonly open = new Map<string, End>();

  constructor(private readonly host: Host) {}

  /** Told of each call that succeeded; what was opened for a user who left is closed again. */
  async note(call: string, values: Values, result: unknown, userLeft: boolean): Promise<void> {
    const closed = closes[call]?.(values);
    if (closed !== undefined) this.open.delete(closed);
    const [key, end] = opens[call]?.(values, result) ?? [];
    if (!key || !end) return;
    this.open.set(key, end);
    if (userLeft) await this.end(key);
  }

  /** A transaction holds its handle, and other files' writers, until it ends. */
  async endTransactions(): Promise<void> {
    const transactions = [...this.open.keys()].filter((key) => key.startsWith('transaction '));
    await Promise.all(transactions.map((key) => this.end(key)));
  }

  async endAll(): Promise<void> {
    await this.endTransactions();
    await Promise.all([...this.open.keys()].map((key) => this.end(key)));
  }

  private async end(key: string): Promise<void> {
    const end = this.open.get(key);
    this.open.delete(key);
    try {
      await end?.(this.host);
    } catch {
      // It ended by itself in the meantime, which is all that is wanted.
    }
  }
}
