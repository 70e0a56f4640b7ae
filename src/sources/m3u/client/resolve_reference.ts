import { Address } from '../../../platform/address/address.ts';

const SCHEME = /^[a-z][a-z0-9+.-]*:/i;
const SCHEME_SERVER_PATH = /^([^:/?#]*:)?(\/\/[^/?#]*)?([^?#]*)/;

/** The address that a reference means beside another one. Both keep their wording, unlike with `URL`. */
export function resolveReference(base: Address, reference: string): Address | undefined {
  const [, scheme = '', server = '', path = ''] = SCHEME_SERVER_PATH.exec(String(base)) ?? [];
  if (SCHEME.test(reference)) return Address.parse(reference);
  if (reference.startsWith('//')) return Address.parse(scheme + reference);
  if (reference.startsWith('?')) return Address.parse(scheme + server + path + reference);
  const [ownPath = ''] = /^[^?#]*/.exec(reference) ?? [];
  const folder = ownPath.startsWith('/') ? '' : path.slice(0, path.lastIndexOf('/') + 1) || '/';
  const rest = reference.slice(ownPath.length);
  return Address.parse(scheme + server + withoutDots(folder + ownPath) + rest);
}

function withoutDots(path: string): string {
  const kept: string[] = [];
  for (const segment of path.split('/')) {
    // The empty segment in front of the first "/" stays.
    if (segment === '..') kept.splice(Math.max(kept.length - 1, 1));
    else if (segment !== '.') kept.push(segment);
  }
  return kept.join('/') + (/\/\.\.?$/.test(path) ? '/' : '');
}
