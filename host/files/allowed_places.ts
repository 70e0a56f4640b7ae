import { realpath } from 'node:fs/promises';
import { basename, dirname, isAbsolute, join, relative, resolve, sep } from 'node:path';
import { HostError } from '../../src/platform/host/errors.ts';
import type { HostFolders } from '../../src/platform/host/files.ts';
import { isMissing } from './file_error.ts';

/** Where the app may read and write; links and ".." lead nowhere else. */
export class AllowedPlaces {
  static readonly none = new AllowedPlaces([]);

  private constructor(private readonly roots: readonly string[]) {}

  static async in(folders: HostFolders): Promise<AllowedPlaces> {
    const { support, temporary } = folders;
    return new AllowedPlaces([await realpath(support), await realpath(temporary)]);
  }

  /** The real place of a file or folder, which need not exist yet. */
  async find(path: string): Promise<string> {
    if (!isAbsolute(path)) throw outside(path);
    const place = await realPlace(resolve(path));
    if (!this.roots.some((root) => place === root || isBelow(place, root))) throw outside(path);
    return place;
  }

  /** The place of an entry itself: where it is a link, the link and not what it leads to. */
  async findEntry(path: string): Promise<string> {
    if (!isAbsolute(path)) throw outside(path);
    const entry = resolve(path);
    const place = join(await realPlace(dirname(entry)), basename(entry));
    if (!this.roots.some((root) => isBelow(place, root))) throw outside(path);
    return place;
  }
}

async function realPlace(path: string): Promise<string> {
  try {
    return await realpath(path);
  } catch (error) {
    const folder = dirname(path);
    if (!isMissing(error) || folder === path) throw error;
    return join(await realPlace(folder), basename(path));
  }
}

function isBelow(path: string, root: string): boolean {
  const way = relative(root, path);
  return way !== '' && way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way);
}

function outside(path: string): HostError {
  return new HostError('PATH_OUTSIDE', `The app has no files there: ${path}`);
}
