/*
 * Turns one source of the backend's JSON into a full record. The members that describe it are read
 * with defaults for what is absent, and the facts of checking and indexing start out as unknown or
 * idle.
 */
import {
  type JsonObject,
  numberMember,
  optionalText,
  textMember,
} from '../../platform/json/json_object.ts';
import { readSourceConfig } from './source_config.ts';
import { SourceKind } from './source_kind.ts';
import type { SourceRecord } from './source_record.ts';

/** Reads a source as the backend sends it: nothing is known yet of its state on this device. */
export function readRemoteSource(json: JsonObject): SourceRecord {
  // A flag counts only as a real true: the text "true" gives false and no error. A sort order of
  // -1.5 becomes -1, as the fraction is cut off toward zero.
  return {
    id: textMember(json, 'source_id', ''),
    name: textMember(json, 'name', ''),
    type: textMember(json, 'source_type', SourceKind.m3u),
    isActive: json.is_active === true,
    configValues: readSourceConfig(json, 'config_values'),
    epgUrl: optionalText(json, 'epg_url'),
    enforceSingleDevicePlayback: json.enforce_single_device_playback === true,
    sortOrder: Math.trunc(numberMember(json, 'sort_order', 0)),
    updatedAt: optionalText(json, 'updated_at'),
    health: 'unknown',
    indexState: 'idle',
    episodeIndexState: 'idle',
    syncState: 'synced',
  };
}
