/*
 * Applies progress changes within one exclusive run: settles them, joins the written records with
 * what is stored of them, and stores the outcome together with the removals before announcing it.
 * A snapshot needs the full list of stored records to find those that are gone. For other changes
 * only the identities about to be written are looked up.
 */
import type { Clock } from '../../../core/environment/clock.ts';
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import {
  type ContentIdentity,
  storageKey,
  titleOf,
} from '../../../watch_state/content_identity.ts';
import { isUntouched } from '../../../watch_state/next_progress.ts';
import type { PlaybackProgressRecord } from '../../../watch_state/playback_progress_record.ts';
import type { PlaybackProgressRepository } from '../../../watch_state/playback_progress_repository.ts';
import { progressSyncIdentity, readRemoteProgress } from '../../../watch_state/remote_progress.ts';
import { prefersIncomingSnapshot } from '../../../watch_state/resolve_progress_conflict.ts';
import { documentOf, type RecordForm, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

/**
 * Besides its own key a record has that of its title, so an episode is also left alone while a
 * change of the whole show waits to be sent.
 */
const FORM: RecordForm<PlaybackProgressRecord> = {
  read: (change) => ({
    ...readRemoteProgress(documentOf(change)),
    originDevice: change.originDevice,
  }),
  keyOf: ({ identity }) => keyOf(identity),
  // A title may be removed with all its episodes.
  groupKeyOf: ({ identity }) => keyOf(titleOf(identity)),
};

export function progressHandler(
  progress: PlaybackProgressRepository,
  clock: Clock,
): SyncKindHandler {
  return {
    kind: 'progress',
    applyChanges: (changes, cycle) =>
      progress.runExclusive(async () => {
        const { scope } = cycle;
        const all = changes.isSnapshot ? await progress.listStored(scope) : [];
        const pendingKeys = await cycle.readPendingKeys();
        const { written, removed } = settleChanges(changes, pendingKeys, FORM, all);
        const identities = written.map(({ identity }) => identity);
        const stored = changes.isSnapshot ? all : await progress.findStored(scope, identities);
        const known = new Map(stored.map((record) => [storageKey(record.identity), record]));
        const taken = written.flatMap((record) => {
          // Returning nothing leaves the stored record and its pending deletion as they are. If
          // the incoming record is not untouched, it is taken in spite of that deletion.
          const own = known.get(storageKey(record.identity));
          // It doesn't wait any more, which the backend has yet to hear.
          if (own?.syncState === 'pendingDelete' && isUntouched(record)) return [];
          return { ...withKnown(record, own), lastPushedAt: clock() };
        });
        // Asked right before the write, since the cycle may have ended during the reads above.
        cycle.requireCurrent();
        await progress.store(
          scope,
          taken,
          removed.map(({ identity }) => identity),
        );
        await progress.emitChanged();
      }),
  };
}

/** How the title looks, and where it was played from, is known best on this device. */
function withKnown(
  record: PlaybackProgressRecord,
  stored: PlaybackProgressRecord | undefined,
): PlaybackProgressRecord {
  if (!stored) return record;
  // The version goes with its candidate. With candidate 'a' and version 2 stored, a record without
  // a candidate keeps both, while one with candidate 'b' gets 'b' and no version, as 2 says
  // nothing about 'b'.
  const { lastCandidateId = stored.lastCandidateId } = record;
  return {
    ...record,
    snapshot: prefersIncomingSnapshot(stored, record) ? record.snapshot : stored.snapshot,
    lastSourceId: record.lastSourceId ?? stored.lastSourceId,
    lastSourceName: record.lastSourceName ?? stored.lastSourceName,
    lastCandidateId,
    lastVersion: lastCandidateId === stored.lastCandidateId ? stored.lastVersion : undefined,
  };
}

function keyOf(identity: ContentIdentity): string {
  return syncOpCoalesceKey({ entity: 'progress', identity: progressSyncIdentity(identity) });
}
