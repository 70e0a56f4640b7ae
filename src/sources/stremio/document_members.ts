/*
 * Strict readers for members of a JSON object: a list of the wrong kind, or a single wrong item in
 * it, throws a TypeError that names the member.
 */
import { isJsonObject, type JsonObject, optionalText } from '../../platform/json/json_object.ts';

export function requiredText(json: JsonObject, name: string): string {
  return optionalText(json, name) ?? refuse(name, 'there');
}

export function textsMember(json: JsonObject, name: string): readonly string[] {
  const texts = listMember(json, name);
  return texts.every((text) => typeof text === 'string') ? texts : refuse(name, 'a list of texts');
}

export function objectsMember(json: JsonObject, name: string): readonly JsonObject[] {
  const objects = listMember(json, name);
  return objects.every(isJsonObject) ? objects : refuse(name, 'a list of objects');
}

/** A missing list is an empty one. */
export function listMember(json: JsonObject, name: string): readonly unknown[] {
  // Null counts as missing too; 0, false or an empty text don't, and are refused.
  const value = json[name] ?? [];
  return Array.isArray(value) ? value : refuse(name, 'a list');
}

/**
 * Returning `never` lets it end an expression without changing the type.
 */
function refuse(name: string, expected: string): never {
  throw new TypeError(`The member "${name}" is not ${expected}.`);
}
