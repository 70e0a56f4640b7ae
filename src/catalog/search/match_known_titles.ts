import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { normalizeTitle, titleReadings } from '../../titles/names/normalize_title.ts';
import type { TmdbListItem, TmdbMediaType } from '../tmdb/tmdb_titles.ts';
import {
  groupLocalEntries,
  type LocalCatalogGroup,
  mediaKeyOf,
  nameOfEntry,
  titleGroupKey,
  wholeNameOf,
} from './local_catalog_group.ts';

/** A title that the film database found, with all that the sources have of it. */
export interface KnownTitle {
  readonly item: TmdbListItem;
  readonly year?: number;
  readonly entries: SearchIndexEntry[];
}

/** What the sources have of other titles, by `groupLocalEntries`. */
export type OtherTitles = Map<string, LocalCatalogGroup>;

/** Tells which entries are which of the titles that the film database found. */
export function matchKnownTitles(
  known: readonly TmdbListItem[],
  entries: readonly SearchIndexEntry[],
): { readonly titles: readonly KnownTitle[]; readonly others: OtherTitles } {
  const titles = known.map((item): KnownTitle => {
    return { item, year: Number(item.year) || undefined, entries: [] };
  });
  const numbered = new Map(titles.map((title) => [title.item.key, title]));
  const named = entries.filter((entry) => {
    const title = numbered.get(mediaKeyOf(entry) ?? '');
    title?.entries.push(entry);
    return !title;
  });
  // Of two remakes with one name rather the one that a source surely has.
  const surestFirst = titles.toSorted((a, b) => Number(isHeld(b)) - Number(isHeld(a)));
  const takeOwn = (others: OtherTitles): void => {
    for (const { item, year, entries: own } of surestFirst) {
      const names = titleReadings(item.title).map((name) => ({ name, year }));
      own.push(...takeNamed(others, item.mediaType, names));
    }
  };

  const whole = groupLocalEntries(named, wholeNameOf);
  takeOwn(whole);
  // What was before a colon may have been a tag of the source.
  const others = groupLocalEntries([...whole.values()].flatMap((group) => group.entries));
  takeOwn(others);
  // The film database may call it in another language than the sources.
  for (const { item, year, entries: own } of titles) {
    const original = { name: normalizeTitle(item.originalTitle ?? ''), year };
    own.push(...takeNamed(others, item.mediaType, [original, ...namesOf(own, year)]));
  }
  return { titles, others };
}

function isHeld({ entries }: KnownTitle): boolean {
  return entries.length > 0;
}

interface DatedName {
  readonly name: string;
  readonly year?: number;
}

/** Each once. Some sources tell the year, others don't. */
export function namesOf(entries: readonly SearchIndexEntry[], year?: number): readonly DatedName[] {
  const names = entries.map((entry): [string, DatedName] => {
    const one = { name: nameOfEntry(entry), year: entry.releaseYear ?? year };
    return [`${one.year} ${one.name}`, one];
  });
  return [...new Map(names).values()];
}

/** Takes what is called so, with or without the year. */
export function takeNamed(
  others: OtherTitles,
  mediaType: TmdbMediaType,
  names: readonly DatedName[],
): readonly SearchIndexEntry[] {
  return names.flatMap(({ name, year }) => {
    if (name === '' || others.size === 0) return [];
    const yearless = titleGroupKey(mediaType, name);
    const dated = year === undefined ? onlyKeyWith(others, yearless) : `${yearless}${year}`;
    return [dated, yearless].flatMap((key) => {
      const found = others.get(key)?.entries ?? [];
      others.delete(key);
      return found;
    });
  });
}

/** Of several years nobody knows which is meant. */
function onlyKeyWith(others: OtherTitles, beginning: string): string {
  const keys = [...others.keys()].filter((key) => key !== beginning && key.startsWith(beginning));
  return keys.length === 1 ? keys[0]! : beginning;
}
