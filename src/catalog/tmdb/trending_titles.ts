/*
 * Asks for the first two pages of a weekly trending list at the same time and joins their parsed
 * titles in page order. A failed first page fails the call, while a failed second page counts as
 * an empty one.
 */
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { isConnectionError } from '../../core/reporting/network_failure.ts';
import { type JsonObject, listMember } from '../../platform/json/json_object.ts';
import { bestEffort } from './best_effort.ts';
import { parseTmdbListItems } from './read_tmdb.ts';
import type { LanguageQuery, TmdbProxyClient } from './tmdb_client.ts';
import type { TmdbListItem } from './tmdb_titles.ts';

const PAGE_SIZE = 20;

/** What is watched most this week: two pages, the second of which may be missing. */
export async function fetchTrendingTitles(
  client: TmdbProxyClient,
  kind: 'all' | 'movie' | 'tv',
  language: LanguageQuery,
): Promise<TmdbListItem[]> {
  const path = `trending/${kind}/week`;
  const pages = await Promise.all([
    client.getJson(path, language),
    fetchOptionalPage(client, path, { ...language, page: '2' }),
  ]);
  // Both "all" and "movie" hand the parser "movie" as the default type.
  const defaultType = kind === 'tv' ? 'tv' : 'movie';
  return pages.flatMap((page) =>
    parseTmdbListItems(listMember(page, 'results'), defaultType, PAGE_SIZE),
  );
}

async function fetchOptionalPage(
  client: TmdbProxyClient,
  path: string,
  query: Readonly<Record<string, string>>,
): Promise<JsonObject> {
  const page = bestEffort('tmdb_optional_page', { path }, async () => {
    try {
      return await client.getJson(path, query);
    } catch (error) {
      // A slow or lost network is nothing to report.
      if (isTimeout(error) || isConnectionError(error)) return {};
      throw error;
    }
  });
  return (await page) ?? {};
}
