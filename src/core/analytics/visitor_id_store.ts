import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { Clock } from '../environment/clock.ts';
import { randomHexId } from '../outbox/random_hex_id.ts';
import type { KeyValueStore } from '../storage/key_value_store.ts';

const VISITOR_ID_KEY = 'analytics.visitorId';
const VISITOR_ID_CREATED_AT_KEY = 'analytics.visitorIdCreatedAt';

const VISITOR_ID = /^[0-9a-f]{16}$/;
const ID_BYTES = 8;
const LIFETIME_MS = 395 * 24 * 60 * 60 * 1000;

/** Tells visits of one device apart from those of others, and nothing else about it. */
export class VisitorIdStore {
  private loading: Promise<string> | undefined;

  constructor(
    private readonly store: KeyValueStore,
    private readonly clock: Clock,
  ) {}

  /** Hits that leave together share one load, so they never bring two ids. */
  current(): Promise<string> {
    this.loading ??= this.loadOrCreate().finally(() => {
      this.loading = undefined;
    });
    return this.loading;
  }

  private async loadOrCreate(): Promise<string> {
    const now = this.clock();
    const id = await this.store.readStoredString(VISITOR_ID_KEY);
    const createdAt = await this.store.readStoredString(VISITOR_ID_CREATED_AT_KEY);
    if (id !== undefined && VISITOR_ID.test(id) && isInUse(createdAt, now)) return id;

    const created = generateVisitorId();
    await this.store.writeStoredString(VISITOR_ID_KEY, created);
    await this.store.writeStoredString(VISITOR_ID_CREATED_AT_KEY, now.toISOString());
    return created;
  }
}

/** The next visit is that of a device nobody knows. */
export async function forgetVisitor(store: KeyValueStore): Promise<void> {
  const keys = [VISITOR_ID_KEY, VISITOR_ID_CREATED_AT_KEY];
  await Promise.allSettled(keys.map((key) => store.removeStoredKey(key)));
}

function generateVisitorId(): string {
  return randomHexId(ID_BYTES);
}

function isInUse(createdAt: string | undefined, now: Date): boolean {
  const created = parseIsoTime(createdAt ?? '');
  if (!created) return false;
  const age = now.getTime() - created.getTime();
  return age >= 0 && age < LIFETIME_MS;
}
