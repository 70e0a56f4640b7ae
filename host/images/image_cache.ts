/*
 * Keeps downloaded pictures as files named by a hash of their address, with an index that holds
 * the times of fetching and last use. A request is answered from the folder if it can be, and
 * otherwise through SharedDownloads, after which the picture is stored and surplus ones are
 * dropped. File and index entry belong together but can drift apart after a crash or when the
 * folder is emptied, so reading and tidying cope with either one missing. A cache comes from open,
 * which tidies before anyone can ask for a picture.
 */
import { createHash } from 'node:crypto';
import { mkdir, readFile, readdir, rename, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { ImageRequest } from '../../src/platform/host/images.ts';
import { downloadImage } from './download_image.ts';
import { ImageIndex } from './image_index.ts';
import { SharedDownloads } from './shared_downloads.ts';

/**
 * Sixty days.
 */
const MAX_AGE_MS = 60 * 24 * 60 * 60 * 1000;

export interface ImageCacheOptions {
  readonly maxEntries?: number;
  readonly maxDownloads?: number;
  /**
   * Takes the place of the system clock, in milliseconds.
   */
  readonly now?: () => number;
}

/** Pictures by their address, in a folder that survives restarts. */
export class ImageCache {
  private readonly maxEntries: number;
  private readonly now: () => number;
  private readonly downloads: SharedDownloads<Buffer>;

  /**
   * Private because the index must be loaded first, which a constructor cannot wait for.
   */
  private constructor(
    private readonly folder: string,
    private readonly http: HostHttp,
    private readonly index: ImageIndex,
    options: ImageCacheOptions,
  ) {
    this.maxEntries = options.maxEntries ?? 1500;
    this.now = options.now ?? Date.now;
    this.downloads = new SharedDownloads(options.maxDownloads ?? 10);
  }

  static async open(
    folder: string,
    http: HostHttp,
    options: ImageCacheOptions = {},
  ): Promise<ImageCache> {
    await mkdir(folder, { recursive: true });
    // The index lies beside the folder, not in it, where tidy would delete it as a file without an
    // entry.
    const cache = new ImageCache(folder, http, await ImageIndex.open(`${folder}.json`), options);
    await cache.tidy();
    return cache;
  }

  /** The bytes of a picture; fails when its address gives none. */
  async get(request: ImageRequest, signal: AbortSignal): Promise<Buffer> {
    // Addresses can hold passwords: only their hash is kept.
    const name = createHash('sha256').update(request.url).digest('hex');
    const kept = await this.readKept(name);
    if (kept) return kept;
    return await this.downloads.get(
      name,
      async (ending) => {
        // Listens to the signal that SharedDownloads passes in, not directly to that of this
        // caller.
        const content = await downloadImage(this.http, request, ending);
        await this.keep(name, content);
        return content;
      },
      signal,
    );
  }

  async clear(): Promise<void> {
    await Promise.all(this.index.names.map((name) => this.drop(name)));
  }

  async close(): Promise<void> {
    await this.index.close();
  }

  private async readKept(name: string): Promise<Buffer | undefined> {
    const entry = this.index.get(name);
    // A picture that is too old counts as missing, and the new download then replaces its file.
    if (!entry || this.isOld(entry.fetchedAt)) return undefined;
    try {
      const content = await readFile(join(this.folder, name));
      // Only the last use changes. The age still runs from the download, so frequent use does not
      // keep a picture beyond its time.
      this.index.set(name, { ...entry, usedAt: this.now() });
      return content;
    } catch {
      // Somebody emptied the folder.
      return undefined;
    }
  }

  private async keep(name: string, content: Buffer): Promise<void> {
    const path = join(this.folder, name);
    try {
      // Renaming swaps the file in one step, so no reader meets a half-written picture. A ".new"
      // file left by a crash has no entry and goes at the next start.
      await writeFile(`${path}.new`, content);
      await rename(`${path}.new`, path);
    } catch {
      // A full disk: the picture is shown all the same.
      return;
    }
    // Comes after the renaming, so that a failed write leaves no new entry behind.
    this.index.set(name, { fetchedAt: this.now(), usedAt: this.now() });
    await Promise.all(this.index.surplus(this.maxEntries).map((other) => this.drop(other)));
  }

  private async drop(name: string): Promise<void> {
    this.index.delete(name);
    // The file may be gone already, which "force" accepts.
    await rm(join(this.folder, name), { force: true });
  }

  /** Removes what is too old, and files that a crash left without an entry. */
  private async tidy(): Promise<void> {
    const files = await readdir(this.folder);
    // Both sides are needed: files may lack an entry, and old entries may lack a file.
    const names = new Set([...files, ...this.index.names]);
    const stale = [...names].filter((name) => {
      const entry = this.index.get(name);
      return !entry || this.isOld(entry.fetchedAt);
    });
    await Promise.all(stale.map((name) => this.drop(name)));
  }

  private isOld(fetchedAt: number): boolean {
    // At exactly sixty days a picture is still good.
    return this.now() - fetchedAt > MAX_AGE_MS;
  }
}
