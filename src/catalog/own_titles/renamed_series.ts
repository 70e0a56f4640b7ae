import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { formerNames } from '../../titles/names/normalize_title.ts';
import { numberedWordsIn } from '../../titles/names/numbered_words.ts';
import type { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import type { KeptTitle } from './kept_titles.ts';

const PLAYLIST_SERIES = /^m3u_series_(.+)_([^_]+)_(\d*)$/s;
const MAX_SERIES = 5000;

/** The one of these under which earlier versions knew a series of a playlist. */
export async function formerIdOf(
  index: SearchIndexRepository,
  series: SearchIndexEntry,
  kept: readonly KeptTitle[],
): Promise<string | undefined> {
  // Few ids pass this look, and the next is at all series of the playlist.
  const alone = { entriesForSources: async () => [series] };
  for (const { entryId: id } of kept) {
    if (!(await findRenamedSeries(alone, id)) || (await index.entryById(id))) continue;
    const found = await findRenamedSeries(index, id);
    if (found?.id === series.id && found.seasonNumber === undefined) return id;
  }
  return undefined;
}

/**
 * The series of a playlist that earlier versions knew under this id, which holds its name as they read it.
 * "Lupin Saison 2" was one of its own: it is that season alone.
 */
export async function findRenamedSeries(
  index: Pick<SearchIndexRepository, 'entriesForSources'>,
  id: string,
): Promise<SearchIndexEntry | undefined> {
  const [, sourceId, storedName, year] = PLAYLIST_SERIES.exec(id) ?? [];
  if (!sourceId || !storedName) return undefined;
  const { name, season } = withoutNumbers(storedName);
  const series = await index.entriesForSources([sourceId], {
    // The name of "PARAMOUNT+ - 1923" was taken for its year.
    clauses: [
      'media_kind = ?',
      '(release_year IS ? OR (release_year IS NULL AND normalized_title = ?))',
    ],
    values: ['series', year ? Number(year) : null, year ?? ''],
    limit: MAX_SERIES,
  });
  const [found, ...others] = series.filter(({ title }) =>
    formerTexts(title).some((text) => formerNames(text).includes(name)),
  );
  if (!found || others.length > 0) return undefined;
  return season === undefined ? found : { ...found, seasonNumber: season };
}

/** "Lupin Saison 2" is "Lupin", and so is "Lupin Chapter 9": that stood before the season and the episode. */
function withoutNumbers(storedName: string): { name: string; season?: number } {
  // Names are stored without signs.
  const words = numberedWordsIn(storedName).filter(({ needsSeason }) => !needsSeason);
  let name = storedName;
  let season: number | undefined;
  for (const counted of ['season', 'episode']) {
    const last = words.at(-1);
    if (last?.counted !== counted || last.end < name.length || last.start === 0) continue;
    if (counted === 'season') season = last.number;
    name = name.slice(0, last.start).trim();
    words.pop();
  }
  return { name, season };
}

/** Names written for a web page were kept so, and letters in Latin-1 were lost. */
function formerTexts(title: string): readonly string[] {
  const escaped = title
    .replaceAll('&', '&amp;')
    .replaceAll('"', '&quot;')
    .replaceAll("'", '&#039;');
  return [title, escaped, title.replace(/[^\0-\x7F]/g, '\uFFFD')];
}
