import { isJsonObject } from '../../platform/json/json_object.ts';

export type SyncIdentityValue = string | number | boolean;

/** Names one synchronised record. Two identities of the same values have the same key. */
export class SyncIdentity {
  private constructor(readonly values: Readonly<Record<string, SyncIdentityValue>>) {}

  /** Absent values are left out. */
  static fromValues(
    values: Readonly<Record<string, SyncIdentityValue | null | undefined>>,
  ): SyncIdentity {
    const present = Object.entries(values).filter(
      (entry): entry is [string, SyncIdentityValue] => entry[1] !== undefined && entry[1] !== null,
    );
    const sorted = present.toSorted(([a], [b]) => (a < b ? -1 : 1));
    return new SyncIdentity(Object.freeze(Object.fromEntries(sorted)));
  }

  /** What is no object names nothing; none for values that no identity has. */
  static fromJson(json: unknown): SyncIdentity | undefined {
    const values = Object.entries(isJsonObject(json) ? json : {});
    const readable = values.filter((entry): entry is [string, SyncIdentityValue | null] =>
      isIdentityValue(entry[1]),
    );
    if (readable.length < values.length) return undefined;
    return SyncIdentity.fromValues(Object.fromEntries(readable));
  }

  get key(): string {
    return Object.entries(this.values)
      .map(([name, value]) => `${name}=${value}`)
      .join('|');
  }

  toString(): string {
    return `SyncIdentity(${this.key})`;
  }
}

function isIdentityValue(value: unknown): value is SyncIdentityValue | null {
  return value === null || ['string', 'number', 'boolean'].includes(typeof value);
}
