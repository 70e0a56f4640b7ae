import { Address } from '../../platform/address/address.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { cleanCatalogTitle } from '../../titles/names/clean_catalog_title.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';
import { stripFileEnding } from '../../titles/names/title_words.ts';
import type { SearchIndexRepository } from '../search_index/search_index_repository.ts';
import { titleVariants } from '../search_index/title_match.ts';
import type { KeptTitle } from './kept_titles.ts';

/** The id of its source, and the address of its stream. */
const PLAYLIST_FILM = /^(.+?)_([a-z][a-z\d+.-]*:\/\/.+)$/is;
const OPTIONS = /\|.*$/s;
const ADDRESS_PARTS = /[/?&|]/;
const STREAM_NUMBER = /^\d+(?:\.\w+)?$/;
const MAX_CALLED = 500;

/**
 * What a playlist's film that left the index is now. Its address holds the user's password and the provider's domain:
 * when they change its id does, but the name and the end of the address still tell the film.
 */
export async function findMovedFilm(
  index: SearchIndexRepository,
  film: KeptTitle,
): Promise<SearchIndexEntry | undefined> {
  const place = placeOf(film.entryId);
  if (!place) return undefined;
  return film.name === undefined
    ? findNumbered(index, place)
    : findCalled(index, film, film.name, place);
}

/** The one of these under which a film is kept; none if that is its own id. */
export async function formerFilmId(
  index: SearchIndexRepository,
  film: SearchIndexEntry,
  kept: readonly KeptTitle[],
): Promise<string | undefined> {
  const place = placeOf(film.id);
  for (const one of kept) {
    if (one.entryId === film.id) return undefined;
    // People keep hundreds, and the index is asked for each that passes this look.
    if (!place || !isSameFile(place, one.entryId) || !isCalledSo(one, film)) continue;
    if ((await findMovedFilm(index, one))?.id !== film.id) continue;
    if (!(await index.entryById(one.entryId))) return one.entryId;
  }
  return undefined;
}

/** Those that are called like a kept film, and their files like its own. */
export function calledAlike<Film extends Pick<SearchIndexEntry, 'id' | 'title'>>(
  kept: KeptTitle,
  films: readonly Film[],
): readonly Film[] {
  const place = placeOf(kept.entryId);
  if (!place || kept.name === undefined) return [];
  return films.filter((film) => isSameFile(place, film.id) && isCalledSo(kept, film));
}

/** Unless its name and year tell that a film is another one, it may be the kept one. */
function isCalledSo(
  { name, year }: KeptTitle,
  { title }: Pick<SearchIndexEntry, 'title'>,
): boolean {
  if (name === undefined) return true;
  const releaseYear = parseReleaseYear(title);
  if (year !== undefined && releaseYear !== undefined && year !== releaseYear) return false;
  // The index knows "It.2017.1080p-GRP" as "it grp".
  return name === cleanCatalogTitle(title) || titleVariants(name).includes(normalizeTitle(title));
}

/** Some playlists call all files alike: then the film is where most of the address is as before. */
async function findCalled(
  index: SearchIndexRepository,
  film: KeptTitle,
  name: string,
  { sourceId, address, fileName }: FilmPlace,
): Promise<SearchIndexEntry | undefined> {
  const parts = new Set(address.split(ADDRESS_PARTS));
  const called = await index.searchTitles('movie', titleVariants(name), [sourceId], {
    clauses: ['instr(id, ?) > 0'],
    values: [`/${fileName}`],
    names: [],
    limit: MAX_CALLED,
  });
  const [found, next] = calledAlike(film, called)
    .map((entry) => {
      const shared = entry.id.split(ADDRESS_PARTS).filter((part) => parts.has(part));
      return { entry, likeness: shared.length };
    })
    .toSorted((a, b) => b.likeness - a.likeness);
  return found && found.likeness !== next?.likeness ? found.entry : undefined;
}

/**
 * Panels have all films in one folder, and each has a number. Another panel has other films under them: of what is
 * before the number something must be the same.
 */
async function findNumbered(
  index: SearchIndexRepository,
  { sourceId, host, folder, file }: FilmPlace,
): Promise<SearchIndexEntry | undefined> {
  if (!STREAM_NUMBER.test(file)) return undefined;
  const [any] = await index.entriesForSources([sourceId], {
    clauses: ['media_kind = ?'],
    values: ['movie'],
    limit: 1,
  });
  const present = any && placeOf(any.id);
  if (!present || (present.host !== host && present.folder !== folder)) return undefined;
  return index.entryById(any.id.replace(/[^/]*$/, file));
}

interface FilmPlace {
  readonly sourceId: string;
  readonly address: string;
  readonly host: string;
  /** What of the path is before the file. */
  readonly folder: string;
  readonly file: string;
  /** The same without its ending: a provider may put an ".mp4" in the place of an ".mkv". */
  readonly fileName: string;
}

function placeOf(entryId: string): FilmPlace | undefined {
  const [, sourceId = '', address = ''] = PLAYLIST_FILM.exec(entryId) ?? [];
  const { host = '', path = '' } = Address.parse(address.replace(OPTIONS, '')) ?? {};
  const start = path.lastIndexOf('/') + 1;
  if (start === 0) return undefined;
  const file = path.slice(start);
  const fileName = stripFileEnding(file);
  return { sourceId, address, host, folder: path.slice(0, start), file, fileName };
}

function isSameFile({ sourceId, fileName }: FilmPlace, entryId: string): boolean {
  // Few pass the first look, which is far quicker.
  const other = entryId.includes(`/${fileName}`) ? placeOf(entryId) : undefined;
  return other?.sourceId === sourceId && other.fileName === fileName;
}
