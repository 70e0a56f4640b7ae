import { HostError } from '../../src/platform/host/errors.ts';

/** The file that a manifest promises. */
export interface UpdatePackage {
  readonly build: number;
  readonly url: string;
  readonly size: number;
  /** In lower-case hexadecimal digits. */
  readonly sha256: string;
}

export function readUpdatePackage(payload: string): UpdatePackage {
  const { build, url, size, sha256 } = JSON.parse(payload) as Record<string, unknown>;
  if (
    !isCount(build) ||
    typeof url !== 'string' ||
    !isCount(size) ||
    typeof sha256 !== 'string' ||
    !/^[0-9a-f]{64}$/i.test(sha256)
  ) {
    throw new HostError('UPDATE_REFUSED', 'The manifest names no package.');
  }
  return { build, url, size, sha256: sha256.toLowerCase() };
}

/** The system picks the program for a file by the end of its name. */
export function fileNameOf({ url }: UpdatePackage): string {
  const name = new URL(url).pathname.split('/').at(-1) ?? '';
  const safe = name.replaceAll(/[^\w.+-]/g, '_').replace(/^[.-]+/, '');
  return safe === '' ? 'orvy-update' : safe;
}

function isCount(value: unknown): value is number {
  return Number.isSafeInteger(value) && Number(value) >= 0;
}
