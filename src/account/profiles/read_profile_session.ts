import { decodeGroupPreferences } from '../../live/groups/live_group_preferences_repository.ts';
import {
  isJsonObject,
  type JsonObject,
  listMember,
  optionalObject,
  textMember,
} from '../../platform/json/json_object.ts';
import type { FavoriteRecord } from '../../watch_state/favorite_record.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { readRemoteFavorite } from '../../watch_state/remote_favorite.ts';
import { readRemoteProgress } from '../../watch_state/remote_progress.ts';
import { type Profile, readProfile } from './profile.ts';
import { RemoteProfileSettings } from './remote_profile_settings.ts';

type BySource<T> = ReadonlyMap<string, T>;

/** The profile in use, and what the backend sent with it. */
export interface ProfileSession {
  readonly profile: Profile;
  /** Null where the backend has none yet: that is something else than an answer that can't be read. */
  readonly remoteSettings?: RemoteProfileSettings | null;
  /** None where the answer held no such list: that is no empty one. */
  readonly favorites?: readonly FavoriteRecord[];
  readonly progress?: readonly PlaybackProgressRecord[];
  readonly liveGroupVisibility: BySource<ReadonlyMap<string, boolean>>;
  /** Only for sources that sent one. */
  readonly liveGroupOrder: BySource<readonly string[]>;
  /** When it was asked for; none without the backend. */
  readonly loadedAt?: Date;
}

/** Reads all that a device needs to start with a profile. */
export function readProfileSession(document: JsonObject, loadedAt: Date): ProfileSession {
  const groups = listMember(document, 'live_group_preferences')
    .filter(isJsonObject)
    .map((entry) => ({
      sourceId: textMember(entry, 'source_id', ''),
      ...decodeGroupPreferences(optionalObject(entry, 'preferences')),
    }));
  return {
    profile: readProfile(optionalObject(document, 'profile')),
    remoteSettings: readSettings(document.settings ?? null),
    favorites: firstItems(document, 'favorites')?.map(readRemoteFavorite),
    progress: firstItems(document, 'progress')?.map(readRemoteProgress),
    liveGroupVisibility: new Map(groups.map(({ sourceId, visibility }) => [sourceId, visibility])),
    liveGroupOrder: new Map(
      groups.flatMap(({ sourceId, order }) => (order.length > 0 ? [[sourceId, order]] : [])),
    ),
    loadedAt,
  };
}

/** A profile that is opened without the backend. */
export function localProfileSession(profile: Profile): ProfileSession {
  return {
    profile,
    liveGroupVisibility: new Map(),
    liveGroupOrder: new Map(),
  };
}

function readSettings(settings: unknown): RemoteProfileSettings | null | undefined {
  if (isJsonObject(settings)) return RemoteProfileSettings.fromJson(settings);
  return settings === null ? null : undefined;
}

function firstItems(
  document: JsonObject,
  list: 'favorites' | 'progress',
): JsonObject[] | undefined {
  const page = optionalObject(document, list);
  return page.items ? listMember(page, 'items').filter(isJsonObject) : undefined;
}
