import type { Address } from '../../platform/address/address.ts';

/** What stands behind the last "/" of the path, which may be nothing. */
export function lastPathSegment({ path }: Address): string {
  return path.slice(path.lastIndexOf('/') + 1);
}
