import type { ReceivedRequest } from '../stand_in_server.ts';
import { type BackendProfile, profileJson } from './account.ts';
import type { BackendManner } from './manner.ts';
import type { BackendRecords, StoredRecord } from './records.ts';

type Json = Readonly<Record<string, unknown>>;

/** The settings that a profile's data tell; the feed knows more. */
const PROFILE_SETTINGS = [
  'locale_override',
  'preferred_audio_language_code',
  'autoplay_next_episode',
  'subtitle_mode',
  'sorting_rules',
  'epg_guides',
  'adaptive_streaming',
  'default_video_fit',
];
/** Lists go out in pieces, so their first one is small. */
const FIRST_PAGE_SIZE = 50;

/** Everything that a device needs to start with a profile. */
export function profileDocument(
  records: BackendRecords,
  profile: BackendProfile,
  manner: BackendManner,
): Json {
  const limit = Math.min(FIRST_PAGE_SIZE, manner.pageSize);
  const groups = records.existing(profile.id, 'live_group');
  return manner.word({
    profile: profileJson(profile),
    settings: profile.settings,
    favorites: pageOf(records, profile.id, 'favorite', { limit }),
    progress: pageOf(records, profile.id, 'progress', { limit }),
    live_group_preferences: groups.map(({ identity, data }) => ({
      source_id: identity.source_id,
      preferences: data.preferences,
    })),
  });
}

/** One page of a profile's favourites or progress. */
export function profilePage(
  records: BackendRecords,
  { id }: BackendProfile,
  kind: 'favorite' | 'progress',
  { query }: ReceivedRequest,
  manner: BackendManner,
): Json {
  const limit = Math.min(Number(query.get('limit') ?? manner.pageSize), manner.pageSize);
  return manner.word(pageOf(records, id, kind, { limit, cursor: query.get('cursor') }));
}

/**
 * Keeps what a device tells of all settings. What it changes becomes news for the others; a setting that
 * one sends by itself is news only, and the profile's data don't have it.
 */
export function changeSettings(
  records: BackendRecords,
  profile: BackendProfile,
  settings: Json,
): void {
  profile.settings = settings;
  for (const name of PROFILE_SETTINGS) {
    const setting = { kind: 'setting', identity: { field_key: name } };
    const value = settings[name] ?? undefined;
    const known = records.find(profile.id, setting)?.data?.value;
    if (JSON.stringify(value) === JSON.stringify(known)) continue;
    records.put(profile.id, { ...setting, data: value === undefined ? undefined : { value } });
  }
}

function pageOf(
  records: BackendRecords,
  profileId: string,
  kind: string,
  { limit, cursor }: { readonly limit: number; readonly cursor?: string | null },
): Json {
  const all = records.existing(profileId, kind);
  const start = cursor ? Number(cursor.replace(/^after-/, '')) : 0;
  const end = start + limit;
  return {
    items: all.slice(start, end).map(itemOf),
    next_cursor: end < all.length ? `after-${end}` : null,
  };
}

function itemOf({ identity, data = {}, updatedAt, seq }: StoredRecord): Json {
  return { id: `record-${seq}`, ...data, ...identity, updated_at: updatedAt };
}
