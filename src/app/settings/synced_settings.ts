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

/** A setting that the user changed here, as other devices are told. */
export interface SettingChange {
  /** One profile's setting, or one of the whole account. */
  readonly entity: 'setting' | 'accountFlag';
  readonly key: string;
  /** Null: back to its default. */
  readonly value: SettingJson | null;
}

/** None for a setting that stays on this device. */
export function changeForOthers(
  name: SettingName,
  value: SettingJson | null,
): SettingChange | undefined {
  if (name === 'userAgent') return { entity: 'accountFlag', key: 'user_agent', value };
  const [key] = [...syncedSettings].find(([, synced]) => synced === name) ?? [];
  return key === undefined ? undefined : { entity: 'setting', key, value };
}
