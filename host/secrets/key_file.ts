import { readFile } from 'node:fs/promises';
import { unlessMissing } from '../files/file_error.ts';
import { replaceFile } from '../files/replace_file.ts';
import type { KeyPlace } from './key_place.ts';

/** Keeps the key beside the secrets, for systems without a key ring. */
export function keyFile(path: string): KeyPlace {
  return {
    read: () => unlessMissing(path, () => readFile(path)),
    keep: (_id, key) => replaceFile(path, key),
  };
}
