import type { PlaybackProgressRecord } from './playback_progress_record.ts';
import { hasArtwork, hasPlaceholderTitle } from './snapshot_quality.ts';

/**
 * Chooses between what this device and the backend know of a title. A local record that wins is to be
 * sent again.
 */
export function resolveProgressConflict(
  local: PlaybackProgressRecord | undefined,
  remote: PlaybackProgressRecord,
): PlaybackProgressRecord {
  if (!local) return { ...remote, syncState: 'synced' };
  if (local.generation > remote.generation) return toSend(local);
  if (remote.generation > local.generation) return takeOver(local, remote);
  if (local.completed && !remote.completed) return toSend(local);
  return local.positionMs > remote.positionMs ? toSend(local) : takeOver(local, remote);
}

/** Whether the incoming record shows the title better than the stored one. */
export function prefersIncomingSnapshot(
  stored: PlaybackProgressRecord,
  incoming: PlaybackProgressRecord,
): boolean {
  const [old, next] = [stored.snapshot, incoming.snapshot];
  return (
    (hasPlaceholderTitle(old, stored.identity.contentId) &&
      !hasPlaceholderTitle(next, incoming.identity.contentId)) ||
    (!hasArtwork(old) && hasArtwork(next)) ||
    (!old.overview?.trim() && !!next.overview?.trim())
  );
}

function toSend(local: PlaybackProgressRecord): PlaybackProgressRecord {
  return local.syncState === 'synced' ? { ...local, syncState: 'pendingUpsert' } : local;
}

function takeOver(
  local: PlaybackProgressRecord,
  remote: PlaybackProgressRecord,
): PlaybackProgressRecord {
  const lastCandidateId = local.lastCandidateId ?? remote.lastCandidateId;
  return {
    ...remote,
    syncState: 'synced',
    snapshot: prefersIncomingSnapshot(local, remote) ? remote.snapshot : local.snapshot,
    // The backend may know another device's source, which means nothing here.
    lastSourceId: local.lastSourceId ?? remote.lastSourceId,
    lastSourceName: local.lastSourceName ?? remote.lastSourceName,
    lastCandidateId,
    lastVersion: lastCandidateId === local.lastCandidateId ? local.lastVersion : undefined,
    lastPushedAt: remote.lastPushedAt ?? local.lastPushedAt,
    originDevice: remote.originDevice ?? local.originDevice,
  };
}
