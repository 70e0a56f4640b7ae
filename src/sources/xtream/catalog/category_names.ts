/*
 * Turns a panel's category list into a lookup and finds the name for an item's category. Ids are
 * compared as trimmed text, so 7 in the list matches "7" in an item.
 */
import type { JsonObject } from '../../../platform/json/json_object.ts';
import { jsonName, jsonTrimmedString } from '../client/json_fields.ts';

/** The names of a panel's categories by their ids. */
export type CategoryNames = ReadonlyMap<string, string>;

export function categoryNamesOf(categories: readonly JsonObject[]): CategoryNames {
  const names = new Map<string, string>();
  for (const category of categories) {
    const id = jsonTrimmedString(category, 'category_id');
    const name = jsonName(category, 'category_name');
    // Entries without an id or a name are skipped; of two with the same id the later one wins.
    if (id !== undefined && name !== undefined) names.set(id, name);
  }
  return names;
}

export function categoryNameOf(item: JsonObject, names: CategoryNames): string | undefined {
  return names.get(jsonTrimmedString(item, 'category_id') ?? '');
}
