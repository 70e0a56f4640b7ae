import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import {
  type JsonObject,
  objectsMember,
  optionalObject,
  optionalText,
} from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { readRemoteFavorite } from '../../watch_state/remote_favorite.ts';
import { readRemoteProgress } from '../../watch_state/remote_progress.ts';
import type { ProfileSession } from './read_profile_session.ts';

const PAGE_SIZE = '100';

export interface SelectOptions {
  /** Of a protected profile. */
  readonly pin?: string;
  readonly signal?: AbortSignal;
}

/** What the backend does for the profiles of an account. But for the first, no request names one. */
export class ProfilesApi {
  constructor(private readonly client: ApiClient) {}

  /** From then on the backend takes this device's requests for that profile. Answers its data. */
  selectProfile(profileId: string, { pin, signal }: SelectOptions = {}): Promise<JsonObject> {
    return this.client.postJson(
      `/v1/me/profiles/${encodeURIComponent(profileId)}/select`,
      { pin: pin?.trim() || null },
      { authenticated: true, signal },
    );
  }

  fetchData(signal?: AbortSignal): Promise<JsonObject> {
    return this.client.getJson('/v1/profile/bootstrap', { authenticated: true, signal });
  }

  /** Reads the lists of which the data hold the first items only. */
  async completeProfileLists(
    session: ProfileSession,
    document: JsonObject,
    signal?: AbortSignal,
  ): Promise<ProfileSession> {
    const favorites = isComplete(document, 'favorites')
      ? session.favorites
      : await this.fetchAllPages('/v1/profile/favorites', readRemoteFavorite, signal);
    const progress = isComplete(document, 'progress')
      ? session.progress
      : await this.fetchAllPages('/v1/profile/progress', readRemoteProgress, signal);
    return { ...session, favorites, progress };
  }

  /** Ends where the backend names no next page, or one that was read before. None where it sent no list. */
  async fetchAllPages<Item>(
    path: string,
    readItem: (json: JsonObject) => Item,
    signal?: AbortSignal,
  ): Promise<Item[] | undefined> {
    const items: Item[] = [];
    const seen = new Set<string>();
    for (let cursor = ''; ;) {
      const query = { limit: PAGE_SIZE, ...(cursor && { cursor }) };
      const page = await this.client.getJson(path, { query, authenticated: true, signal });
      // Taken for an empty one, it would delete all that this device has. Later pages may be empty.
      if (cursor === '' && !page.items) return undefined;
      items.push(...objectsMember(page, 'items').map(readItem));
      cursor = optionalText(page, 'next_cursor') ?? '';
      if (cursor === '' || seen.has(cursor)) return items;
      seen.add(cursor);
    }
  }
}

export const profilesApiProvider = provider((ref) => new ProfilesApi(ref.watch(apiClientProvider)));

/** For whoever can't read the further pages. */
export function withoutHalfLists(session: ProfileSession, document: JsonObject): ProfileSession {
  return {
    ...session,
    favorites: isComplete(document, 'favorites') ? session.favorites : undefined,
    progress: isComplete(document, 'progress') ? session.progress : undefined,
  };
}

function isComplete(document: JsonObject, list: 'favorites' | 'progress'): boolean {
  return !optionalText(optionalObject(document, list), 'next_cursor');
}
