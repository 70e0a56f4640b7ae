/*
 * Turns the result that a native player left behind into watch progress of the one who watched. A
 * run compares the present user with the remembered viewer, consumes the pending result and hands
 * it to the recorder in the form of a playback request. The comparison has to come first:
 * consuming uses the result up, and for anybody else it must stay where it is.
 */
import { playbackProgressRecorderProvider } from '../../account/watching/playback_progress_recorder.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { userScopeReaderProvider, watchUser } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { Address } from '../../platform/address/address.ts';
import { asyncProvider, provider, type Reader } from '../../platform/providers/providers.ts';
import { storageKey } from '../../watch_state/content_identity.ts';
import { nativePlayersProvider } from '../native_players.ts';
import { consumePendingNativeResult } from '../protocol/launch_native_player.ts';
import type { PendingNativeResult } from '../protocol/pending_native_result.ts';
import { NativeViewer } from './native_viewer.ts';

export const nativeViewerProvider = provider(
  (ref) => new NativeViewer(ref.watch(keyValueStoreProvider)),
);

/** Saves how far somebody watched in a native player that outlived the app, once they are back. */
export const nativeRecoveryAtStartProvider = asyncProvider<void>((ref) => {
  // Another user makes this run again, so a result that was left alone for one profile is picked
  // up when its viewer is selected.
  watchUser(ref);
  return recoverNativePlaybackAtStart(ref);
});

async function recoverNativePlaybackAtStart(providers: Reader): Promise<void> {
  const scope = await providers.read(userScopeReaderProvider)();
  if (!scope || !(await providers.read(nativeViewerProvider).is(scope))) return;
  const pending = await consumePendingNativeResult(providers.read(nativePlayersProvider));
  // Without an identity there is no title to save the progress for. The result is consumed by then
  // and doesn't come back.
  if (!pending?.identity) return;
  const { reason, completed, duration, lastPosition: position } = pending.result;
  const key = storageKey(pending.identity);
  console.log(
    `[Orvy][native_player] bootstrap recovery: reason=${reason} completed=${completed} key=${privateName(key)}`,
  );
  // At position 0 there is nothing to go on from, but a completed film is recorded even then.
  if (position <= 0 && !completed) return;
  const progress = { position, duration, completed, rewound: false };
  await providers.read(playbackProgressRecorderProvider).record(recovered(pending), progress);
}

/** Only tells what was watched; it can't be played. */
function recovered(pending: PendingNativeResult): PlaybackRequest {
  const { identity, snapshot, title, candidateId, sourceId, sourceName } = pending;
  return {
    url: Address.parse('recovered') ?? Address.empty,
    title: title ?? snapshot?.title ?? '',
    isLive: false,
    protocol: 'unknown',
    headers: {},
    episodes: [],
    identity,
    mediaInfo: snapshot,
    candidateId,
    sourceId,
    sourceName,
    startHeld: false,
  };
}
