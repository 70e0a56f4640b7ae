import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import type { Enumeration } from '../enumeration/enumeration.ts';

/** A setting as other devices get it; in the preferences a list is its JSON text. */
export type SettingJson = boolean | string | readonly unknown[];

/** How one setting is kept. */
export interface SettingField<Value> {
  readonly key: string;
  /** Fails on a damaged value. */
  readonly read: (stored: PreferenceValue | undefined) => Value;
  /** None where nothing is to be kept. */
  readonly write: (value: Value) => SettingJson | undefined;
}

export interface ItemForm<Item> {
  readonly fromJson: (json: JsonObject) => Item | undefined;
  readonly toJson: (item: Item) => JsonObject;
}

export function flagField(key: string, fallback: boolean): SettingField<boolean> {
  return {
    key,
    read(stored = fallback) {
      if (typeof stored !== 'boolean') throw new TypeError(`"${key}" holds no flag.`);
      return stored;
    },
    write: (value) => value,
  };
}

export function textField<Value>(
  key: string,
  read: (text: string | undefined) => Value,
  write: (value: Value) => string | undefined,
): SettingField<Value> {
  return {
    key,
    read(stored) {
      if (stored !== undefined && typeof stored !== 'string') {
        throw new TypeError(`"${key}" holds no text.`);
      }
      return read(stored);
    },
    write,
  };
}

/** A text of no known value, perhaps of a newer version, counts as the fallback. */
export function choiceField<Value extends string, Fallback extends Value | undefined>(
  key: string,
  type: Enumeration<Value>,
  fallback: Fallback,
): SettingField<Value | Fallback> {
  return textField(
    key,
    (text) => type.fromText(text, fallback),
    (value) => (value === undefined ? undefined : type.textOf(value)),
  );
}

export function listField<Item>(
  key: string,
  form: ItemForm<Item>,
): SettingField<readonly Item[] | undefined> {
  const { read } = textField(
    key,
    (text) => (text === undefined ? undefined : itemsFromJson(parseList(key, text), form)),
    () => undefined,
  );
  return { key, read, write: (items) => items?.map(form.toJson) };
}

/** What is no item is left out; the others stay. */
export function itemsFromJson<Item>(list: readonly unknown[], form: ItemForm<Item>): Item[] {
  return list
    .filter(isJsonObject)
    .map(form.fromJson)
    .filter((item) => item !== undefined);
}

function parseList(key: string, text: string): readonly unknown[] {
  try {
    const list: unknown = JSON.parse(text);
    if (Array.isArray(list)) return list;
  } catch {
    // The parser's own message quotes the text, and guide addresses hold passwords.
  }
  throw new TypeError(`"${key}" holds no list.`);
}
