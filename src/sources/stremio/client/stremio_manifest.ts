import {
  isJsonObject,
  type JsonObject,
  listIn,
  requiredText,
  textIn,
  textsIn,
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

/** What every addon has is required, so that any other JSON doesn't pass for one. */
export function readManifest(json: JsonObject): StremioManifest {
  requiredText(json, 'version');
  return {
    id: requiredText(json, 'id'),
    name: requiredText(json, 'name'),
    resources: listIn(json, 'resources').map(resourceName).filter(Boolean),
    types: textsIn(json, 'types'),
    catalogs: listIn(json, 'catalogs').filter(isJsonObject).flatMap(readCatalogDescriptor),
  };
}

function resourceName(resource: unknown): string {
  if (typeof resource === 'string') return resource;
  return (isJsonObject(resource) && textIn(resource, 'name')) || '';
}

/** None without the two words under which it is asked for. */
function readCatalogDescriptor(json: JsonObject): StremioCatalogDescriptor[] {
  const type = textIn(json, 'type');
  const id = textIn(json, 'id');
  return type && id ? [{ type, id, name: textIn(json, 'name') }] : [];
}
