export interface HostFolders {
  readonly support: string;
  readonly temporary: string;
}

export interface DiskRoom {
  /** What programs may still take. */
  readonly freeBytes: number;
  readonly totalBytes: number;
}

/** Files of the app: everything lies below the support or the temporary folder, paths are absolute. */
export interface HostFiles {
  folders(): Promise<HostFolders>;
  exists(path: string): Promise<boolean>;
  /** Size in bytes, none when there is no such file. */
  size(path: string): Promise<number | undefined>;
  /** Names in a folder, none when the folder is missing. */
  list(folder: string): Promise<string[]>;
  read(path: string): Promise<Uint8Array>;
  stream(path: string): Promise<ReadableStream<Uint8Array>>;
  /** Replaces the file whole: a reader or a crash sees the old or the new one, never a part. */
  write(path: string, content: Uint8Array | string): Promise<void>;
  createFolder(path: string): Promise<void>;
  /** Of the disk that the support folder lies on; none when that can't be asked. */
  room(): Promise<DiskRoom | undefined>;
  /** Deletes a file, or a folder with all it holds; nothing happens when it is missing. */
  delete(path: string): Promise<void>;
  /** Deletes what was kept of damaged databases, preferences and secrets: passwords stand in it. */
  deleteDamagedCopies(): Promise<void>;
}
