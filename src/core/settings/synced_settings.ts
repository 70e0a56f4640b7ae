/*
 * Decides which settings travel to other devices and turns a changed one into an entry for the
 * sync queue. The map serves both directions: incoming field keys are looked up directly, while an
 * outgoing change searches it for the key of its setting.
 */
import type { SyncChange } from '../outbox/queue_sync_op.ts';
import { SyncIdentity } from '../outbox/sync_identity.ts';
import type { SettingJson } from './setting_field.ts';
import type { SettingName } from './setting_fields.ts';

/** The settings that follow a profile to its other devices, by their names there. */
export const syncedSettings: ReadonlyMap<string, SettingName> = new Map<string, SettingName>([
  ['locale_override', 'localeOverride'],
  ['preferred_audio_language_code', 'preferredAudioLanguageCode'],
  ['autoplay_next_episode', 'autoplayNextEpisode'],
  ['next_episode_timing', 'nextEpisodeTiming'],
  ['next_episode_offset', 'nextEpisodeOffset'],
  ['subtitle_mode', 'subtitleMode'],
  ['sorting_rules', 'sortingRules'],
  ['epg_guides', 'epgGuides'],
  ['adaptive_streaming', 'adaptiveStreaming'],
  ['show_adult_content', 'showAdultContent'],
  ['live_default_view', 'liveDefaultView'],
  ['live_auto_play_on_entry', 'liveAutoPlayOnEntry'],
  ['default_video_fit', 'defaultVideoFit'],
]);

/** None for a setting that stays on this device. */
export function syncChangeOf(
  name: SettingName,
  value: SettingJson | undefined,
): SyncChange | undefined {
  const identity = syncIdentityOf(name);
  if (!identity) return undefined;
  // Undefined is tested by itself because false is a real value: switching a flag off is a put,
  // while a setting with nothing to store is a delete.
  if (value === undefined) return { ...identity, action: 'delete' };
  return { ...identity, action: 'put', data: { value } };
}

function syncIdentityOf(name: SettingName): Pick<SyncChange, 'entity' | 'identity'> | undefined {
  // Absent from the map, so it isn't swapped when the profile changes; it goes out as a flag of
  // the account instead.
  if (name === 'userAgent') {
    return { entity: 'accountFlag', identity: SyncIdentity.fromValues({ flag_key: 'user_agent' }) };
  }
  const [fieldKey] = [...syncedSettings].find(([, synced]) => synced === name) ?? [];
  if (fieldKey === undefined) return undefined;
  return { entity: 'setting', identity: SyncIdentity.fromValues({ field_key: fieldKey }) };
}
