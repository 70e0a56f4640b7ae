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
    settings: settingsOf(records, profile.id),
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

export function settingsOf(records: BackendRecords, profileId: string): Json {
  const stored = records.existing(profileId, 'setting');
  const values = new Map(stored.map(({ identity, data }) => [identity.field_key, data.value]));
  const known = PROFILE_SETTINGS.filter((name) => values.has(name));
  return Object.fromEntries(known.map((name) => [name, values.get(name)]));
}

/** Only what changes becomes news for the other devices. */
export function changeSettings(records: BackendRecords, profileId: string, settings: Json): void {
  const before = settingsOf(records, profileId);
  for (const name of PROFILE_SETTINGS.filter((each) => each in settings)) {
    const value = settings[name] ?? undefined;
    if (JSON.stringify(value) === JSON.stringify(before[name])) continue;
    const data = value === undefined ? undefined : { value };
    records.put(profileId, { kind: 'setting', identity: { field_key: name }, data });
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
