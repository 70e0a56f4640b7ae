/*
 * Offers file operations on paths that first go through AllowedPlaces, so that the disk is touched
 * only at the place found there. Writing and deleting look up the entry itself, so a link is
 * replaced or removed and its target stays. A missing file is a plain answer for exists, size and
 * list, but an error for read and stream.
 */
import { mkdir, open, readdir, readFile, rm, stat } from 'node:fs/promises';
import type { HostFiles, HostFolders } from '../../src/platform/host/files.ts';
import type { Running } from '../service.ts';
import { AllowedPlaces } from './allowed_places.ts';
import { deleteDamagedCopies } from './damaged_copies.ts';
import { readDiskRoom } from './disk_room.ts';
import { explained, fileError, unlessMissing } from './file_error.ts';
import { onceFree } from './held_files.ts';
import { isUnfinished, replaceFile } from './replace_file.ts';

const STREAM_PART_BYTES = 256 * 1024;

/** The host's own files, like preferences, lie in the data folder itself. */
export async function createFiles(
  folders: HostFolders,
  dataFolder = folders.support,
): Promise<Running<HostFiles>> {
  const places = await AllowedPlaces.in(folders);
  let lookups: Promise<unknown> = Promise.resolve();

  /** One after the other, or a newer write could overtake an older one here and then be lost. */
  function findEntryInTurn(path: string): Promise<string> {
    const found = lookups.then(() => places.findEntry(path));
    // The chain goes on after a failure, or one refused path would fail all later writes. The
    // caller still gets the error through found.
    lookups = found.catch(() => undefined);
    return found;
  }

  return {
    folders: async () => folders,

    async exists(path) {
      const place = await places.find(path);
      return (await unlessMissing(path, () => stat(place))) !== undefined;
    },

    async size(path) {
      const place = await places.find(path);
      return (await unlessMissing(path, () => stat(place)))?.size;
    },

    async list(folder) {
      const place = await places.find(folder);
      const names = (await unlessMissing(folder, () => readdir(place))) ?? [];
      // Leaves out what a running or interrupted write keeps beside its file, such as
      // .guide.xml.0.unfinished.
      return names.filter((name) => !isUnfinished(name));
    },

    async read(path) {
      const place = await places.find(path);
      const { buffer, byteOffset, byteLength } = await explained(path, () => readFile(place));
      // A view of the same memory, not a copy. The offset and length are needed because a Buffer
      // may be a slice of a larger ArrayBuffer.
      return new Uint8Array(buffer, byteOffset, byteLength);
    },

    async stream(path) {
      const place = await places.find(path);
      // Covers only the opening; streamFile translates later failures itself.
      return explained(path, () => streamFile(place));
    },

    async write(path, content) {
      // Only the lookup waits its turn. replaceFile then queues by place, so different files are
      // written side by side.
      const place = await findEntryInTurn(path);
      await explained(path, () => replaceFile(place, content));
    },

    async createFolder(path) {
      const place = await places.find(path);
      await explained(path, () => mkdir(place, { recursive: true }));
    },

    room: async () => readDiskRoom(folders.support),

    async delete(path) {
      const place = await places.findEntry(path);
      await explained(path, () => onceFree(() => rm(place, { recursive: true, force: true })));
    },

    // Where both folders are the same, a copy may be found twice; that does no harm, as deleting a
    // missing file is no error.
    async deleteDamagedCopies() {
      await Promise.all([
        deleteDamagedCopies(dataFolder),
        deleteDamagedCopies(folders.support, true),
      ]);
    },

    close: async () => undefined,
  };
}

/**
 * The handle stays open until the end of the file, a failed read or a cancel, so whoever takes the
 * stream must finish or cancel it.
 */
async function streamFile(path: string): Promise<ReadableStream<Uint8Array>> {
  const file = await open(path);
  const read = async (part: Uint8Array): Promise<number> => {
    try {
      const { bytesRead } = await file.read(part);
      if (bytesRead === 0) await file.close();
      return bytesRead;
    } catch (error) {
      await file.close();
      throw fileError(error, path);
    }
  };
  return new ReadableStream({
    type: 'bytes',
    autoAllocateChunkSize: STREAM_PART_BYTES,
    async pull(controller) {
      const request = controller.byobRequest;
      if (!request?.view) return;
      // The bytes go straight into the reader's own buffer or, if it brought none, into one that
      // the stream allocates.
      const { buffer, byteOffset, byteLength } = request.view;
      const bytesRead = await read(new Uint8Array(buffer, byteOffset, byteLength));
      // Has to come before respond: an answer of 0 bytes throws while the stream is open, and
      // after closing it settles the waiting request.
      if (bytesRead === 0) controller.close();
      request.respond(bytesRead);
    },
    cancel: () => file.close(),
  });
}
