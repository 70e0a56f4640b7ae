import { isJsonObject, type JsonObject, objectsIn } from '../../platform/json/json_object.ts';
import { bestEffort } from './best_effort.ts';
import { firstText } from './read_tmdb.ts';
import type { LanguageQuery, TmdbProxyClient } from './tmdb_client.ts';

export interface AlternativeTitles {
  readonly titles: readonly string[];
  /** Whether nothing was lost on the way. */
  readonly isComplete: boolean;
}

/** All names of a title, in other countries and languages. What is lost on the way is missing, no error. */
export async function fetchAlternativeTitles(
  client: TmdbProxyClient,
  titlePath: string,
  language: LanguageQuery,
): Promise<AlternativeTitles> {
  const lists = await Promise.all([
    collectAliases(client, `${titlePath}/alternative_titles`, language),
    collectTranslations(client, `${titlePath}/translations`),
  ]);
  return {
    titles: [...new Set(lists.flatMap((titles) => titles ?? []))],
    isComplete: lists.every((titles) => titles !== undefined),
  };
}

function collectAliases(
  client: TmdbProxyClient,
  path: string,
  language: LanguageQuery,
): Promise<string[] | undefined> {
  return bestEffort('tmdb_collect_aliases', { path }, async () => {
    const answer = await client.getJson(path, language);
    // Films have them under another name than series.
    const titles = [...objectsIn(answer, 'titles'), ...objectsIn(answer, 'results')];
    return textsOf(titles, 'title', 'name', 'iso_3166_1');
  });
}

function collectTranslations(client: TmdbProxyClient, path: string): Promise<string[] | undefined> {
  return bestEffort('tmdb_collect_translations', { path }, async () => {
    const translations = objectsIn(await client.getJson(path), 'translations');
    const translated = translations.map(({ data }) => data).filter(isJsonObject);
    return textsOf(translated, 'title', 'name', 'overview');
  });
}

/** Of each object the first of these members that is there. */
function textsOf(objects: readonly JsonObject[], ...names: readonly string[]): string[] {
  return objects.map((object) => firstText(object, ...names)?.trim() ?? '').filter(Boolean);
}
