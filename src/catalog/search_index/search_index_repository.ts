import { SourceException } from '../../core/errors/source_exception.ts';
import {
  SourceDatabase,
  type SourceDatabaseAccess,
} from '../../core/storage/source_database/source_database.ts';
import {
  deleteSourceRows,
  replaceSourceRows,
} from '../../core/storage/source_database/source_rows.ts';
import { writePatiently } from '../../core/storage/source_database/write_patiently.ts';
import { pieces, writeRows } from '../../core/storage/source_database/write_rows.ts';
import { placeholders } from '../../platform/database/placeholders.ts';
import { readNumber, readText } from '../../platform/database/row_readers.ts';
import type { SqlRow, SqlValue } from '../../platform/host/databases.ts';
import { MediaKind } from '../../sources/offer/media_kind.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { buildFtsMatchQuery, buildFtsPhraseQuery } from './build_fts_match_query.ts';
import { LanguageGuesses } from './language_guesses.ts';
import { LeadingWords } from './leading_words.ts';
import { searchIndexEntryFromRow, searchIndexEntryToRow } from './search_index_row.ts';
import { SEARCH_INDEX_ENTRIES, searchIndexFile } from './search_index_schema.ts';

/** Twenty languages in several qualities, from some sources. */
const MAX_HITS = 128;
/** The same of all titles that the film database finds for some words. */
const MAX_NUMBERED = 1_024;
/** What tells a title and its versions, without what plays them: whole rows take three times as long. */
const TOLD_OF_TITLES = `id, source_id, media_kind, title, normalized_title, series_title, tmdb_id, group_title,
  release_year, poster_url, language_code, language_codes, language_multi, language_signal`;
const NEWEST_FIRST = 'last_indexed_at DESC, rowid DESC';
const SHORTEST_FIRST = 'length(search_text_normalized)';

// Few entries share such an id, but SQLite would rather look through all that a source has of a kind.
export const TMDB_ID_CLAUSE = clauseForId('tmdb_id');
export const IMDB_ID_CLAUSE = clauseForId('imdb_id');
export const SERIES_ID_CLAUSE = clauseForId('series_id');

/** What is read of some sources apart: films, and series with their episodes. */
const PARTS = {
  movies: "media_kind = 'movie'",
  series: "media_kind <> 'movie'",
} as const;

export type IndexPart = keyof typeof PARTS;

/** The rows of one source, by kind. */
export interface SearchIndexCounts {
  readonly total: number;
  readonly movies: number;
  readonly series: number;
  readonly episodes: number;
}

export interface ReplacedEntries {
  /** All, unless a part is named. */
  readonly part?: IndexPart;
  readonly areGone?: () => boolean;
}

export type SearchIndexSink = (entries: readonly SearchIndexEntry[]) => Promise<void>;

export interface EntryFilter {
  /** Conditions that must all hold, such as "media_kind = ?", and the values they take. */
  readonly clauses?: readonly string[];
  readonly values?: readonly SqlValue[];
  readonly limit: number;
  readonly order?: string;
}

export interface TitleFilter extends Omit<EntryFilter, 'order'> {
  /**
   * Further normalised titles: only what is called exactly so is meant. The terms are whole names then, too, not what
   * somebody types.
   */
  readonly names?: readonly string[];
}

type Condition = Required<Pick<EntryFilter, 'clauses' | 'values'>> & Pick<EntryFilter, 'order'>;

export interface WantedNumber {
  readonly season: number;
  readonly episode: number;
}

/** The films, series and episodes of all sources. */
export class SearchIndexRepository extends SourceDatabase {
  readonly guesses = new LanguageGuesses();

  constructor(access: SourceDatabaseAccess) {
    super(access, searchIndexFile);
  }

  async countsForSource(sourceId: string): Promise<SearchIndexCounts> {
    const rows = await this.query(
      `SELECT media_kind, COUNT(*) AS total FROM search_index_entries
       WHERE source_id = ? GROUP BY media_kind`,
      [sourceId],
    );
    const counts = new Map(
      rows.map((row) => [readText(row, 'media_kind'), readNumber(row, 'total') ?? 0]),
    );
    return {
      total: [...counts.values()].reduce((sum, count) => sum + count, 0),
      movies: counts.get('movie') ?? 0,
      series: counts.get('series') ?? 0,
      episodes: counts.get('episode') ?? 0,
    };
  }

  async hasEntries(sourceId: string): Promise<boolean> {
    return (await this.entriesForSources([sourceId], { limit: 1 })).length > 0;
  }

  /** Whether a source tells of any of its titles that it's in this language. */
  async hasLanguage(sourceId: string, part: IndexPart, language: string): Promise<boolean> {
    const found = await this.entriesForSources([sourceId], {
      clauses: [PARTS[part], "',' || language_codes || ',' LIKE ?"],
      values: [`%,${language},%`],
      limit: 1,
    });
    return found.length > 0;
  }

  /** The groups of those entries that have one, by their ids. */
  async groupTitles(ids: readonly string[]): Promise<ReadonlyMap<string, string>> {
    const rows = await this.query(
      `SELECT id, group_title FROM search_index_entries
       WHERE id IN (${placeholders(ids)}) AND group_title IS NOT NULL`,
      ids,
    );
    return new Map(
      rows.map((row) => [readText(row, 'id') ?? '', readText(row, 'group_title') ?? '']),
    );
  }

  /** The names of all groups that some sources have for one kind. */
  async groupsOf(kind: MediaKind, sourceIds: readonly string[]): Promise<readonly string[]> {
    const rows = await this.query(
      `SELECT DISTINCT group_title FROM search_index_entries
       WHERE source_id IN (${placeholders(sourceIds)}) AND media_kind = ? AND group_title IS NOT NULL`,
      [...sourceIds, MediaKind.textOf(kind)],
    );
    return rows.map((row) => readText(row, 'group_title') ?? '');
  }

  /** Replaces the entries of a source by those the producer hands over. None at all are refused, unless the old ones are gone. */
  async stageAndReplace(
    sourceId: string,
    producer: (writeBatch: SearchIndexSink) => Promise<void>,
    { part, areGone = () => false }: ReplacedEntries = {},
  ): Promise<void> {
    const refusal = (existing: number): Error | undefined =>
      areGone()
        ? undefined
        : new SourceException('NO_TITLES', `Refused to replace ${existing} titles by none.`);
    const replaced = {
      sourceId,
      part: part && PARTS[part],
      order: 'newFirst',
      refusal,
      complete: (row: SqlRow, stored: SqlRow) => this.guesses.keep(sourceId, row, stored),
    } as const;
    const words = new LeadingWords();
    await replaceSourceRows(this, replaced, (write) =>
      producer((entries) =>
        write(entries.map((entry) => searchIndexEntryToRow(words.withLeadingWord(entry)))),
      ),
    );
  }

  /** Adds entries; those with the same ids make room for them. */
  async writeEntries(entries: readonly SearchIndexEntry[]): Promise<void> {
    const database = await this.open();
    const words = new LeadingWords();
    for (const piece of pieces(entries)) {
      const rows = piece.map((entry) => searchIndexEntryToRow(words.withLeadingWord(entry)));
      await writePatiently(database, (transaction) =>
        writeRows(transaction, SEARCH_INDEX_ENTRIES, rows),
      );
    }
  }

  async deleteSourceEntries(sourceId: string): Promise<void> {
    await deleteSourceRows(this, sourceId);
  }

  async entryById(id: string): Promise<SearchIndexEntry | undefined> {
    const [row] = await this.query('SELECT * FROM search_index_entries WHERE id = ?', [id]);
    return row && searchIndexEntryFromRow(row);
  }

  async entriesForSources(
    sourceIds: readonly string[],
    filter: EntryFilter,
  ): Promise<SearchIndexEntry[]> {
    if (sourceIds.length === 0) return [];
    const { clauses = [], values = [], limit, order } = filter;
    const rows = await this.query(
      `SELECT * FROM search_index_entries
       WHERE ${[`source_id IN (${placeholders(sourceIds)})`, ...clauses].join(' AND ')}
       ${order === undefined ? '' : `ORDER BY ${order}`} LIMIT ?`,
      [...sourceIds, ...values, limit],
    );
    return rows.map(searchIndexEntryFromRow);
  }

  /** The last indexed first. Their ids are chosen before: SQLite would sort whole rows, and all of them. */
  newestEntries(
    kind: MediaKind,
    sourceId: string,
    limit: number,
    hiddenGroups: readonly string[] = [],
  ): Promise<SearchIndexEntry[]> {
    // Without it the index alone tells the order.
    const isShown =
      hiddenGroups.length > 0
        ? `AND ifnull(group_title, '') NOT IN (${placeholders(hiddenGroups)})`
        : '';
    return this.entriesForSources([sourceId], {
      clauses: [
        `rowid IN (SELECT rowid FROM ${SEARCH_INDEX_ENTRIES}
          WHERE source_id = ? AND media_kind = ? ${isShown} ORDER BY ${NEWEST_FIRST} LIMIT ?)`,
      ],
      values: [sourceId, MediaKind.textOf(kind), ...hiddenGroups, limit],
      order: NEWEST_FIRST,
      limit,
    });
  }

  /**
   * The entries of one kind that have all words of at least one of the terms, normalised titles. Those
   * called exactly so come first, and then "Up Dublado": a large source has hundreds of titles with a word that begins
   * with "up".
   */
  async searchTitles(
    kind: MediaKind,
    terms: readonly string[],
    sourceIds: readonly string[],
    { clauses = [], values = [], names, limit }: TitleFilter,
  ): Promise<SearchIndexEntry[]> {
    if (sourceIds.length === 0 || terms.length === 0) return [];
    const findIn = async (how: string, conditions: readonly Condition[]) => {
      const queries = conditions.map((condition) =>
        this.entriesForSources(sourceIds, {
          clauses: ['media_kind = ?', ...clauses, ...condition.clauses],
          values: [MediaKind.textOf(kind), ...values, ...condition.values],
          order: condition.order,
          limit,
        }),
      );
      const found = (await Promise.all(queries)).flat();
      const entries = [...new Map(found.map((entry) => [entry.id, entry])).values()];
      console.log(`[Orvy][sqlite] title search via ${how} — ${entries.length} hits kind=${kind}`);
      return entries.slice(0, limit);
    };

    await this.open();
    const called = [...new Set([...terms, ...(names ?? [])])];
    const match = buildFtsMatchQuery(terms);
    if (this.ftsReady && match !== '') {
      const found = { clauses: [this.fullText.matchClause] };
      const whole = { ...found, values: [buildFtsPhraseQuery(terms)], order: SHORTEST_FIRST };
      try {
        return await findIn('FTS5', [
          this.calledOneOf(called),
          ...(names ? [whole] : []),
          { ...found, values: [match] },
        ]);
      } catch (error) {
        console.warn(
          `[Orvy][sqlite] FTS5 query failed — falling back to LIKE for this call. match="${match}" error=`,
          error,
        );
      }
    }
    const likes = terms.map(() => 'search_text_normalized LIKE ?').join(' OR ');
    return findIn('LIKE fallback', [
      calledOneOf(called),
      { clauses: [`(${likes})`], values: terms.map((term) => `%${term}%`) },
    ]);
  }

  /** Some films and series of a source that are found by a word; none where nobody can look for words. */
  async titlesWithWord(word: string, sourceId: string, limit: number): Promise<SearchIndexEntry[]> {
    await this.open();
    if (!this.ftsReady) return [];
    return this.entriesForSources([sourceId], {
      clauses: ["media_kind <> 'episode'", this.fullText.matchClause],
      values: [buildFtsPhraseQuery([word])],
      limit,
    });
  }

  /** The films and series of a source that have one of these normalised titles; none where nobody can look for words. */
  async titlesCalled(
    titles: readonly string[],
    sourceId: string,
    limit: number,
  ): Promise<SearchIndexEntry[]> {
    await this.open();
    if (!this.ftsReady) return [];
    const { clauses, values } = this.calledOneOf(titles);
    return this.entriesForSources([sourceId], {
      clauses: ["media_kind <> 'episode'", ...clauses],
      values,
      limit,
    });
  }

  searchEpisodeTitles(
    terms: readonly string[],
    sourceIds: readonly string[],
    { season, episode }: WantedNumber,
    names: readonly string[] = [],
  ): Promise<SearchIndexEntry[]> {
    return this.searchTitles('episode', terms, sourceIds, {
      clauses: ['season_number = ?', 'episode_number = ?'],
      values: [season, episode],
      names,
      limit: MAX_HITS,
    });
  }

  /** The clause is one of the two above. */
  titlesById(
    kind: 'movie' | 'series',
    idClause: string,
    id: string,
    sourceIds: readonly string[],
  ): Promise<SearchIndexEntry[]> {
    return this.entriesForSources(sourceIds, {
      clauses: ['media_kind = ?', idClause],
      values: [kind, id],
      limit: MAX_HITS,
    });
  }

  /** The films and series that have one of these numbers in the film database, to be shown, not played. */
  titlesNumbered(
    numbers: readonly string[],
    sourceIds: readonly string[],
  ): Promise<SearchIndexEntry[]> {
    const clauses = [`tmdb_id IN (${placeholders(numbers)})`];
    return this.tellOfTitles(sourceIds, { clauses, values: numbers });
  }

  /** The same of those that have one of these normalised titles and came out in one of these years. */
  async titlesOfYears(
    titles: readonly string[],
    years: readonly number[],
    sourceIds: readonly string[],
  ): Promise<SearchIndexEntry[]> {
    if (titles.length === 0 || sourceIds.length === 0) return [];
    await this.open();
    if (!this.ftsReady) return [];
    const { clauses, values } = this.calledOneOf(titles);
    return this.tellOfTitles(sourceIds, {
      clauses: [...clauses, `release_year IN (${placeholders(years)})`],
      values: [...values, ...years],
    });
  }

  episodesByImdb(
    imdbId: string,
    sourceIds: readonly string[],
    wanted: WantedNumber,
  ): Promise<SearchIndexEntry[]> {
    return this.episodesBy(IMDB_ID_CLAUSE, imdbId, sourceIds, wanted);
  }

  episodesByTmdb(
    tmdbId: string,
    sourceIds: readonly string[],
    wanted: WantedNumber,
  ): Promise<SearchIndexEntry[]> {
    return this.episodesBy(TMDB_ID_CLAUSE, tmdbId, sourceIds, wanted);
  }

  /** Which of these series of a source have any episode, one of a season, or a certain one. */
  async seriesWithEpisodes(
    sourceId: string,
    seriesIds: readonly number[],
    { season, episode }: Partial<WantedNumber> = {},
  ): Promise<ReadonlySet<number | undefined>> {
    const rows = await this.query(
      `SELECT DISTINCT series_id FROM search_index_entries
       WHERE rowid IN (SELECT rowid FROM search_index_entries WHERE series_id IN (${placeholders(seriesIds)}))
       AND source_id = ? AND media_kind = 'episode'
       AND season_number IS COALESCE(?, season_number) AND episode_number IS COALESCE(?, episode_number)`,
      [...seriesIds, sourceId, season ?? null, episode ?? null],
    );
    return new Set(rows.map((row) => readNumber(row, 'series_id')));
  }

  private async tellOfTitles(
    sourceIds: readonly string[],
    { clauses, values }: Condition,
  ): Promise<SearchIndexEntry[]> {
    if (values.length === 0 || sourceIds.length === 0) return [];
    // The plus keeps SQLite from reading all that a source has.
    const rows = await this.query(
      `SELECT ${TOLD_OF_TITLES} FROM search_index_entries
       WHERE ${clauses.join(' AND ')} AND media_kind IN ('movie', 'series')
       AND +source_id IN (${placeholders(sourceIds)}) LIMIT ?`,
      [...values, ...sourceIds, MAX_NUMBERED],
    );
    return rows.map(searchIndexEntryFromRow);
  }

  /** Only the words have an index. */
  private calledOneOf(titles: readonly string[]): Condition {
    const { clauses, values } = calledOneOf(titles);
    return {
      clauses: [this.fullText.matchClause, ...clauses],
      values: [buildFtsPhraseQuery(titles), ...values],
    };
  }

  private episodesBy(
    idClause: string,
    id: string,
    sourceIds: readonly string[],
    { season, episode }: WantedNumber,
  ): Promise<SearchIndexEntry[]> {
    return this.entriesForSources(sourceIds, {
      clauses: ['media_kind = ?', idClause, 'season_number = ?', 'episode_number = ?'],
      values: ['episode', id, season, episode],
      limit: MAX_HITS,
    });
  }
}

function clauseForId(column: 'tmdb_id' | 'imdb_id' | 'series_id'): string {
  return `rowid IN (SELECT rowid FROM ${SEARCH_INDEX_ENTRIES} WHERE ${column} = ?)`;
}

function calledOneOf(titles: readonly string[]): Condition {
  const isOne = `IN (${placeholders(titles)})`;
  return {
    clauses: [`(normalized_title ${isOne} OR normalized_series_title ${isOne})`],
    values: [...titles, ...titles],
  };
}
