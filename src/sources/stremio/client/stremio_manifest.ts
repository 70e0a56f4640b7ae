import {
  isJsonObject,
  type JsonObject,
  listMember,
  objectsMember,
  optionalFlag,
  optionalText,
  requiredText,
  textMember,
  textsMember,
} from '../../../platform/json/json_object.ts';

/** What an addon says of itself. */
export interface StremioManifest {
  readonly id: string;
  readonly name: string;
  /** What it can be asked for: "stream", "catalog" and others. */
  readonly resources: readonly string[];
  /** Of which kinds: "movie", "series" and others. */
  readonly types: readonly string[];
  readonly catalogs: readonly StremioCatalogDescriptor[];
}

export interface StremioCatalogDescriptor {
  readonly type: string;
  readonly id: string;
  readonly name?: string;
}

/** What isn't kept is still checked, so that any other JSON doesn't pass for an addon. */
export function readManifest(json: JsonObject): StremioManifest {
  requiredText(json, 'version');
  optionalText(json, 'description');
  optionalText(json, 'logo');
  return {
    id: requiredText(json, 'id'),
    name: requiredText(json, 'name'),
    resources: listMember(json, 'resources').map(resourceName).filter(Boolean),
    types: textsMember(json, 'types'),
    catalogs: objectsMember(json, 'catalogs').map(readCatalogDescriptor),
  };
}

function resourceName(resource: unknown): string {
  if (typeof resource === 'string') return resource;
  return isJsonObject(resource) ? textMember(resource, 'name', '') : '';
}

function readCatalogDescriptor(json: JsonObject): StremioCatalogDescriptor {
  for (const extra of objectsMember(json, 'extra')) {
    requiredText(extra, 'name');
    textsMember(extra, 'options');
    optionalFlag(extra, 'isRequired');
  }
  return {
    type: requiredText(json, 'type'),
    id: requiredText(json, 'id'),
    name: optionalText(json, 'name'),
  };
}
