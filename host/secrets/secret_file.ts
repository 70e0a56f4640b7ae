import { readFile, rename } from 'node:fs/promises';
import { explained, unlessMissing } from '../files/file_error.ts';
import { replaceFile } from '../files/replace_file.ts';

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

export async function writeSecretFile(path: string, secrets: SealedSecrets): Promise<void> {
  await explained(path, () => replaceFile(path, JSON.stringify(secrets)));
}

export async function keepSecretFileAside(path: string): Promise<void> {
  const kept = `${path}.damaged-${Date.now()}`;
  await rename(path, kept);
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
