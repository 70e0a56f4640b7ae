import type { KeyValueStore } from '../../../core/storage/key_value_store.ts';
import { createWorkQueue } from '../../../core/storage/work_queue.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';

const KEY = 'tvPlayer.keptResult.v1';

interface Place {
  readonly positionMs: number;
  readonly durationMs: number | null;
}

/** How far a film was seen, should player and app be gone before the app hears of it. */
export class KeptResult {
  private readonly runInTurn = createWorkQueue();

  constructor(private readonly preferences: KeyValueStore) {}

  keep({ positionMs: lastPositionMs, durationMs }: Place, recovery: JsonObject): Promise<void> {
    // The id of a playlist's film holds its address, password included.
    const { candidateId: _, ...title } = recovery;
    const place = { lastPositionMs, durationMs };
    const result = { reason: 'userClosed', ...place, completed: false, recovery: title };
    return this.runInTurn(() => this.preferences.writeStoredString(KEY, JSON.stringify(result)));
  }

  drop(): Promise<void> {
    return this.runInTurn(() => this.preferences.removeStoredKey(KEY));
  }

  /** It is given out once. */
  take(): Promise<string> {
    return this.runInTurn(async () => {
      const kept = await this.preferences.readStoredString(KEY);
      if (kept !== undefined) await this.preferences.removeStoredKey(KEY);
      return kept ?? '';
    });
  }
}
