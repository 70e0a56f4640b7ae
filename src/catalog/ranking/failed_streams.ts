import { clockProvider } from '../../core/environment/clock.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import {
  type JsonObject,
  numberMember,
  objectsIn,
  optionalFlag,
  optionalText,
} from '../../platform/json/json_object.ts';
import {
  AsyncNotifier,
  AsyncValue,
  asyncNotifierProvider,
  sameValue,
} from '../../platform/providers/providers.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import type { StreamFailure } from '../playback/stream_failure.ts';
import { type KnownFailure, withFailures, withoutFailuresOf } from './known_failures.ts';

const KEY = 'playback.failedStreams.v1';
const MAX_REMEMBERED = 200;

/** What has failed on this device, the latest last. No other one needs to know: it may decode more. */
export class FailedStreamsNotifier extends AsyncNotifier<readonly KnownFailure[]> {
  /** Requests carry them on from one episode to the next, but each is news only once. */
  private readonly noted = new WeakSet<StreamFailure>();

  async build(): Promise<readonly KnownFailure[]> {
    const stored = this.ref.watch(keyValueStoreProvider).readStoredString(KEY);
    return readFailures(await stored.catch(() => undefined));
  }

  /** With what has failed before a stream, which may have yet to show that it plays. */
  knownBefore({ failures = [] }: PlaybackRequest): readonly KnownFailure[] {
    const news = failures.filter((failure) => !this.noted.has(failure));
    const now = this.ref.read(clockProvider)().getTime();
    return withFailures(news, this.state.value ?? [], now);
  }

  async notePlaying(request: PlaybackRequest): Promise<void> {
    await this.ref.read(failedStreamsProvider.future);
    const known = withoutFailuresOf(request, this.knownBefore(request));
    for (const failure of request.failures ?? []) this.noted.add(failure);
    if (!sameValue(known, this.state.value)) await this.keep(known.slice(-MAX_REMEMBERED));
  }

  async clear(): Promise<void> {
    // What is still being read would come back.
    await this.ref.read(failedStreamsProvider.future);
    await this.keep([]);
  }

  private async keep(known: readonly KnownFailure[]): Promise<void> {
    this.state = AsyncValue.data(known);
    const text = known.length > 0 ? JSON.stringify(known) : undefined;
    await this.ref.read(keyValueStoreProvider).changeWhetherStoredOrNot([[KEY, text]]);
  }
}

export const failedStreamsProvider = asyncNotifierProvider(FailedStreamsNotifier);

function readFailures(text = '[]'): readonly KnownFailure[] {
  try {
    return objectsIn({ known: JSON.parse(text) }, 'known').map(readFailure);
  } catch {
    // Nothing is lost but a wait.
    return [];
  }
}

function readFailure(json: JsonObject): KnownFailure {
  return {
    stream: optionalText(json, 'stream'),
    edition: optionalText(json, 'edition'),
    server: optionalText(json, 'server'),
    episode: optionalText(json, 'episode'),
    at: numberMember(json, 'at', 0),
    isLasting: optionalFlag(json, 'isLasting'),
    isShort: optionalFlag(json, 'isShort'),
    isSilent: optionalFlag(json, 'isSilent'),
  };
}
