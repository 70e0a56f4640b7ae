type Json = Readonly<Record<string, unknown>>;

const ACCOUNT_WIDE = new Set(['account_flag', 'profile', 'simkl_connection', 'source']);

/** One synchronised thing as it was left by its last change. */
export interface StoredRecord {
  readonly kind: string;
  readonly identity: Json;
  /** None: it was deleted. A change that told nothing leaves an empty object. */
  readonly data?: Json;
  readonly updatedAt: string;
  readonly originDevice?: string;
  /** Counts the changes of the whole account. */
  readonly seq: number;
}

export type RecordChange = Omit<StoredRecord, 'seq' | 'updatedAt'> & {
  readonly updatedAt?: string;
};

/** What an account keeps in step between its devices: every record once, also deleted ones. */
export class BackendRecords {
  private seq = 0;
  private readonly records = new Map<string, StoredRecord & { readonly profileId: string }>();

  /** The number of the newest change. */
  get lastSeq(): number {
    return this.seq;
  }

  put(profileId: string, change: RecordChange): StoredRecord {
    const owner = ACCOUNT_WIDE.has(change.kind) ? '' : profileId;
    const stored = {
      updatedAt: new Date().toISOString(),
      ...change,
      seq: ++this.seq,
      profileId: owner,
    };
    this.records.set(keyOf(owner, change), stored);
    return stored;
  }

  find(
    profileId: string,
    wanted: Pick<StoredRecord, 'kind' | 'identity'>,
  ): StoredRecord | undefined {
    const owner = ACCOUNT_WIDE.has(wanted.kind) ? '' : profileId;
    return this.records.get(keyOf(owner, wanted));
  }

  /** All that a profile's devices must know, the oldest change first. */
  of(profileId: string): StoredRecord[] {
    return [...this.records.values()]
      .filter((record) => record.profileId === profileId || record.profileId === '')
      .toSorted((a, b) => a.seq - b.seq);
  }

  /** Those of one kind that are not deleted. */
  existing(profileId: string, kind: string): (StoredRecord & { readonly data: Json })[] {
    return this.of(profileId).flatMap((record) =>
      record.kind === kind && record.data ? [{ ...record, data: record.data }] : [],
    );
  }
}

function keyOf(profileId: string, { kind, identity }: Pick<StoredRecord, 'kind' | 'identity'>) {
  const entries = Object.entries(identity).toSorted(([a], [b]) => (a < b ? -1 : 1));
  return JSON.stringify([profileId, kind, entries]);
}
