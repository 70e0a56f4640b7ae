import { readFile } from 'node:fs/promises';
import { damagedCopyOf } from '../files/damaged_copies.ts';
import { explained, unlessMissing } from '../files/file_error.ts';
import { renameFile } from '../files/held_files.ts';
import { replaceFile } from '../files/replace_file.ts';
import { withReserve } from '../files/reserve.ts';

/** More than all secrets take. */
const RESERVE_BYTES = 64 * 1024;

/** The sealed secrets, and where their key lies: decided at the first write and kept. */
export interface SealedSecrets {
  readonly keyIn: 'keyRing' | 'file';
  readonly keyId: string;
  readonly sealed: string;
}

export async function readSecretFile(path: string): Promise<SealedSecrets | 'damaged' | undefined> {
  const text = await unlessMissing(path, () => readFile(path, 'utf8'));
  if (text === undefined) return undefined;
  try {
    const content: unknown = JSON.parse(text);
    return isSealedSecrets(content) ? content : 'damaged';
  } catch {
    return 'damaged';
  }
}

/** Also on a full disk: who signs in or out there must find it so at the next start. */
export async function writeSecretFile(path: string, secrets: SealedSecrets): Promise<void> {
  const text = JSON.stringify(secrets);
  await withReserve(path, RESERVE_BYTES, () => explained(path, () => replaceFile(path, text)));
}

export async function keepSecretFileAside(path: string): Promise<void> {
  const kept = damagedCopyOf(path);
  await renameFile(path, kept);
  console.error(
    `The stored passwords can't be read: they must be entered again. The file is kept as ${kept}`,
  );
}

function isSealedSecrets(content: unknown): content is SealedSecrets {
  return (
    typeof content === 'object' &&
    content !== null &&
    'keyIn' in content &&
    (content.keyIn === 'keyRing' || content.keyIn === 'file') &&
    'keyId' in content &&
    typeof content.keyId === 'string' &&
    'sealed' in content &&
    typeof content.sealed === 'string'
  );
}
