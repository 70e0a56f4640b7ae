import type { SyncChange } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import type { SourceRecord } from './source_record.ts';

/** A source as the backend keeps it for all devices of the account: how it is reached, no findings. */
export function sourcePut(record: SourceRecord): SyncChange {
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
