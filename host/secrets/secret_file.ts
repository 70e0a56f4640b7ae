import { readFile, rename } from 'node:fs/promises';
import { fileError, isMissing } from '../files/file_error.ts';
import { replaceFile } from '../files/replace_file.ts';

/** The sealed secrets, and where their key lies: decided at the first write and kept. */
export interface SealedSecrets {
  readonly keyIn: 'keyRing' | 'file';
  readonly keyId: string;
  readonly sealed: string;
}

export async function readSecretFile(path: string): Promise<SealedSecrets | 'damaged' | undefined> {
  let text: string;
  try {
    text = await readFile(path, 'utf8');
  } catch (error) {
    if (isMissing(error)) return undefined;
    throw fileError(error, path);
  }
  try {
    const content: unknown = JSON.parse(text);
    return isSealedSecrets(content) ? content : 'damaged';
  } catch {
    return 'damaged';
  }
}

export async function writeSecretFile(path: string, secrets: SealedSecrets): Promise<void> {
  try {
    await replaceFile(path, JSON.stringify(secrets), 0o600);
  } catch (error) {
    throw fileError(error, path);
  }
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
