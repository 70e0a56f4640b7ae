/** An object as JSON holds it: each member is still to be read with care. */
export type JsonObject = Readonly<Record<string, unknown>>;

export function isJsonObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A missing member gives the fallback, one of another kind is an error that does not quote it. */
export function textMember(json: JsonObject, name: string, fallback: string): string {
  const value = json[name] ?? fallback;
  return typeof value === 'string' ? value : refuse(name, 'a text');
}

export function numberMember(json: JsonObject, name: string, fallback: number): number {
  const value = json[name] ?? fallback;
  return typeof value === 'number' ? value : refuse(name, 'a number');
}

export function flagMember(json: JsonObject, name: string, fallback: boolean): boolean {
  const value = json[name] ?? fallback;
  return typeof value === 'boolean' ? value : refuse(name, 'a flag');
}

/** As `textMember`, with none for a missing member. */
export function optionalText(json: JsonObject, name: string): string | undefined {
  return isMissing(json, name) ? undefined : textMember(json, name, '');
}

export function optionalNumber(json: JsonObject, name: string): number | undefined {
  return isMissing(json, name) ? undefined : numberMember(json, name, 0);
}

export function optionalFlag(json: JsonObject, name: string): boolean | undefined {
  return isMissing(json, name) ? undefined : flagMember(json, name, false);
}

/** Without its fraction. */
export function optionalWholeNumber(json: JsonObject, name: string): number | undefined {
  const value = optionalNumber(json, name);
  return value === undefined ? undefined : Math.trunc(value);
}

export function requiredText(json: JsonObject, name: string): string {
  return optionalText(json, name) ?? refuse(name, 'there');
}

export function objectMember(json: JsonObject, name: string): JsonObject {
  const value = json[name];
  return isJsonObject(value) ? value : refuse(name, 'an object');
}

/** A missing object is an empty one. */
export function optionalObject(json: JsonObject, name: string): JsonObject {
  return isMissing(json, name) ? {} : objectMember(json, name);
}

/** A missing list is an empty one. */
export function listMember(json: JsonObject, name: string): readonly unknown[] {
  const value = json[name] ?? [];
  return Array.isArray(value) ? value : refuse(name, 'a list');
}

export function textsMember(json: JsonObject, name: string): readonly string[] {
  const texts = listMember(json, name);
  return texts.every((text) => typeof text === 'string') ? texts : refuse(name, 'a list of texts');
}

export function objectsMember(json: JsonObject, name: string): readonly JsonObject[] {
  const objects = listMember(json, name);
  return objects.every(isJsonObject) ? objects : refuse(name, 'a list of objects');
}

/** The objects of a list; what else it holds is left out. */
export function objectsIn(json: JsonObject, name: string): JsonObject[] {
  return listMember(json, name).filter(isJsonObject);
}

// Where an odd member may cost only itself:

/** A number is taken as a text; none for anything else. */
export function textIn(json: JsonObject, name: string): string | undefined {
  const value = json[name];
  return typeof value === 'number' ? String(value) : isText(value) ? value : undefined;
}

/** The texts of a list; none for anything else. */
export function textsIn(json: JsonObject, name: string): readonly string[] {
  return listIn(json, name).filter(isText);
}

/** What is no list is an empty one. */
export function listIn(json: JsonObject, name: string): readonly unknown[] {
  const value = json[name];
  return Array.isArray(value) ? value : [];
}

function isText(value: unknown): value is string {
  return typeof value === 'string';
}

function isMissing(json: JsonObject, name: string): boolean {
  return json[name] === undefined || json[name] === null;
}

function refuse(name: string, expected: string): never {
  throw new TypeError(`The member "${name}" is not ${expected}.`);
}
