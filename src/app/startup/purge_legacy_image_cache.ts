import type { HostFiles } from '../../platform/host/files.ts';

const CACHE_NAME = 'libCachedImageData';
const INDEX_FILES = ['.db', '.db-journal', '.json'];

/** Removes what earlier versions kept of pictures; what can't be removed now may go next time. */
export async function purgeLegacyImageCache(files: HostFiles): Promise<void> {
  try {
    const { temporary, support } = await files.folders();
    await files.delete(`${temporary}/${CACHE_NAME}`);
    for (const ending of INDEX_FILES) await files.delete(`${support}/${CACHE_NAME}${ending}`);
  } catch {
    // Leftovers harm nobody.
  }
}
