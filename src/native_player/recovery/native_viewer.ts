import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { KeyValueStore } from '../../core/storage/key_value_store.ts';

const KEY = 'nativePlayer.viewer.v1';

/** Remembers who watches in a native player, which itself doesn't know. */
export class NativeViewer {
  constructor(private readonly preferences: KeyValueStore) {}

  /** Not known, nobody gets what was watched; the film plays all the same. */
  async remember(scope: UserScope | undefined): Promise<void> {
    const stored = scope
      ? this.preferences.writeStoredString(KEY, textOf(scope))
      : this.preferences.removeStoredKey(KEY);
    reportFailureUnawaited(stored, 'native_player_viewer');
    await stored.catch(() => undefined);
  }

  async is(scope: UserScope): Promise<boolean> {
    return (await this.preferences.readStoredString(KEY)) === textOf(scope);
  }
}

function textOf({ accountId, profileId }: UserScope): string {
  return JSON.stringify([accountId, profileId]);
}
