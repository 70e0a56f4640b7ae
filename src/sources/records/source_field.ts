import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';

/** What all devices of an account have in common of a source, by its names on the wire. */
export const SourceField = enumeration('SourceField', {
  name: 'name',
  type: 'source_type',
  configValues: 'config_values',
  epgUrl: 'epg_url',
  isActive: 'is_active',
  enforceSingleDevicePlayback: 'enforce_single_device_playback',
  sortOrder: 'sort_order',
});
export type SourceField = ValueOf<typeof SourceField>;
