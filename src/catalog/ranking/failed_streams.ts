import { clockProvider, isWithin } from '../../core/environment/clock.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import {
  AsyncNotifier,
  AsyncValue,
  asyncNotifierProvider,
  Notifier,
  notifierProvider,
} from '../../platform/providers/providers.ts';
import { currentPlaybackProvider } from '../playback/current_playback.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import { EVENING_MS, failureKeysOf, type FailureTimes, REMEMBERED_MS } from './failed_when.ts';

const KEY = 'playback.failedStreams.v1';
const MAX_REMEMBERED = 400;
/** Behind the key of an edition that has failed once, which may have been chance. */
const ONCE = '?';

/** What has failed on this device, which no other one needs to know: it may decode more. */
export class FailedStreamsNotifier extends AsyncNotifier<FailureTimes> {
  async build(): Promise<FailureTimes> {
    const stored = this.ref.watch(keyValueStoreProvider).readStoredString(KEY);
    return readTimes(await stored.catch(() => undefined));
  }

  /**
   * A stream plays, so it has no fault. Those in whose place it does have one: had they failed for want of a network,
   * it would have failed, too.
   */
  async notePlaying(request: PlaybackRequest): Promise<void> {
    await this.ref.read(failedStreamsProvider.future);
    const times = this.state.value ?? new Map<string, number>();
    const now = this.ref.read(clockProvider)().getTime();
    const own = failureKeysOf(request);
    const well = [...times.keys()].filter((key) => own.includes(key.replace(ONCE, '')));
    // Each report of the place tells them again.
    const failed = this.keysFailedBefore(request).filter((key) => !this.hasFailedLately(key));
    if (well.length + failed.length === 0) return;
    const next = [...new Map([...times, ...failed.map((key) => [key, now] as const)])]
      .filter(([key, time]) => !well.includes(key) && isWithin(REMEMBERED_MS, time, now))
      .toSorted(([, a], [, b]) => b - a);
    await this.keep(new Map(next.slice(0, MAX_REMEMBERED)));
  }

  /** A stream that plays like one that has failed shows that only its file was to blame. */
  keysFailedBefore(playing: PlaybackRequest): readonly string[] {
    const own = failureKeysOf(playing);
    const failures = playing.failures?.filter(({ blame }) => blame !== 'nothing') ?? [];
    const keys: string[] = [];
    for (const { blame, ...stream } of failures) {
      const [file = '', edition] = failureKeysOf(stream);
      const isNew = !this.hasFailedLately(file);
      keys.push(file);
      if (blame === 'file' || edition === undefined || own.includes(edition)) continue;
      const once = edition + ONCE;
      // Whoever skips on is told of both at once.
      const isSecond = isNew && (keys.includes(once) || this.hasFailedLately(once));
      keys.push(blame === 'edition' || isSecond ? edition : once);
    }
    return keys.filter((key) => !own.includes(key));
  }

  async clear(): Promise<void> {
    // What is still being read would come back.
    await this.ref.read(failedStreamsProvider.future);
    await this.keep(new Map());
  }

  private hasFailedLately(key: string): boolean {
    const time = this.state.value?.get(key) ?? -Infinity;
    return isWithin(EVENING_MS, time, this.ref.read(clockProvider)().getTime());
  }

  private async keep(times: FailureTimes): Promise<void> {
    this.state = AsyncValue.data(times);
    const text = times.size > 0 ? JSON.stringify(Object.fromEntries(times)) : undefined;
    await this.ref.read(keyValueStoreProvider).changeWhetherStoredOrNot([[KEY, text]]);
  }
}

export const failedStreamsProvider = asyncNotifierProvider(FailedStreamsNotifier);

/** What has failed before the present stream, which may have yet to show that it plays. */
export class FailedJustNowNotifier extends Notifier<readonly string[]> {
  build(): readonly string[] {
    // Nothing of it counts for another playback.
    this.ref.watch(currentPlaybackProvider);
    return [];
  }

  follow(playing: PlaybackRequest): void {
    this.state = this.ref.read(failedStreamsProvider.notifier).keysFailedBefore(playing);
  }
}

export const failedJustNowProvider = notifierProvider(FailedJustNowNotifier);

function readTimes(text = ''): FailureTimes {
  try {
    const json: unknown = JSON.parse(text);
    const entries = isJsonObject(json) ? Object.entries(json) : [];
    return new Map(
      entries.filter((entry): entry is [string, number] => typeof entry[1] === 'number'),
    );
  } catch {
    return new Map();
  }
}
