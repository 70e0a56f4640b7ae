import type { SyncChange } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import { SourceKind } from './source_kind.ts';
import type { SourceRecord } from './source_record.ts';

/**
 * A source as the backend keeps it for all devices of the account: how it is reached, no findings. None
 * for one whose password this device has lost: other devices have a better copy.
 */
export function sourcePut(record: SourceRecord): SyncChange | undefined {
  if (record.type === SourceKind.xtream && !record.configValues.password) return undefined;
  return {
    entity: 'source',
    action: 'put',
    identity: identityOf(record.id),
    data: {
      name: record.name,
      source_type: record.type,
      config_values: record.configValues,
      epg_url: record.epgUrl ?? null,
      is_active: record.isActive,
      enforce_single_device_playback: record.enforceSingleDevicePlayback,
      sort_order: record.sortOrder,
    },
  };
}

export function sourceDelete(id: string): SyncChange {
  return { entity: 'source', action: 'delete', identity: identityOf(id) };
}

function identityOf(id: string): SyncIdentity {
  return SyncIdentity.fromValues({ source_id: id });
}
