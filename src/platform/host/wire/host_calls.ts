/*
 * Holds the names of services and their methods as a value, because interfaces leave nothing to
 * read at run time. `RemoteHost` walks through it and makes one function per entry, which sends
 * its arguments under the joined name: `read` below `files` becomes the call "files.read".
 */
import type { Host } from '../host.ts';

/**
 * `listen` answers at once with a function and its listener outlives the call, so `RemoteHost`
 * handles it itself with one-way messages.
 */
export type HostServices = Omit<Host, 'listen'>;

/**
 * Keys come from the interfaces, so a misspelt method is a type error; `RemoteHost` reads only the
 * keys, never the `true`.
 */
type CallNames = { readonly [Service in keyof HostServices]: Record<keyof Host[Service], true> };

/** Every call that crosses the border; a side that is asked for anything else refuses. */
export const hostCalls: CallNames = {
  files: {
    folders: true,
    exists: true,
    size: true,
    list: true,
    read: true,
    stream: true,
    write: true,
    createFolder: true,
    room: true,
    delete: true,
  },
  preferences: { readAll: true, write: true, remove: true, takeDamage: true },
  secrets: { readAll: true, read: true, change: true, takeDamage: true },
  databases: {
    open: true,
    close: true,
    query: true,
    execute: true,
    executeMany: true,
    batch: true,
    begin: true,
    commit: true,
    rollback: true,
    exists: true,
    delete: true,
    setAside: true,
  },
  http: { send: true },
  images: { origin: true, prefetch: true, clear: true },
  jobs: { run: true },
  channels: { invoke: true, answer: true, listen: true },
  device: {
    kind: true,
    operatingSystem: true,
    packageInformation: true,
    backend: true,
    networks: true,
    randomBytes: true,
    openOutside: true,
    writeClipboard: true,
    readClipboard: true,
  },
  window: {
    focus: true,
    maximize: true,
    restore: true,
    minimize: true,
    isMaximized: true,
    setFullScreen: true,
    isFullScreen: true,
    keepScreenOn: true,
    close: true,
  },
  media: {
    create: true,
    open: true,
    command: true,
    setProperty: true,
    getProperty: true,
    pictures: true,
    restart: true,
    dispose: true,
  },
  updates: { hasKeys: true, isSigned: true, install: true },
};
