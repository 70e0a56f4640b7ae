/*
 * Binds the C library libmpv through koffi: it finds the library, declares its functions and
 * decodes the structs that its events point to. A caller gets the address of an event from
 * waitEvent, reads it with readEvent and hands its data to the reader that fits the event's id.
 * The readers can't check that choice, since an address doesn't tell what it points to. They
 * return plain values, so nothing of libmpv's memory is needed after a reader is done.
 */
import koffi, { type KoffiFunc, type LibraryHandle } from 'koffi';

/**
 * Tried in this order, and the first that loads is taken. Bare names are left to the system's
 * search; the full paths are for folders that it may not look into.
 */
const LIBRARY_NAMES: Readonly<Partial<Record<NodeJS.Platform, readonly string[]>>> = {
  linux: ['libmpv.so.2', 'libmpv.so.1', 'libmpv.so'],
  darwin: [
    'libmpv.2.dylib',
    'libmpv.dylib',
    '/opt/homebrew/lib/libmpv.2.dylib',
    '/opt/homebrew/lib/libmpv.dylib',
    '/usr/local/lib/libmpv.2.dylib',
    '/usr/local/lib/libmpv.dylib',
  ],
  win32: ['libmpv-2.dll', 'mpv-2.dll', 'mpv-1.dll'],
};

/** Address of something that belongs to libmpv. */
export type Pointer = bigint;

/**
 * Tells libmpv to pass a property as text, both when it is asked for and when it is set.
 */
export const MPV_FORMAT_STRING = 1;

/**
 * The numbers belong to libmpv's interface and must stay as they are.
 */
export const MpvEventId = {
  none: 0,
  logMessage: 2,
  getPropertyReply: 3,
  setPropertyReply: 4,
  commandReply: 5,
  startFile: 6,
  endFile: 7,
  propertyChange: 22,
  hook: 25,
} as const;

/**
 * Reasons for the end of an entry, as they stand in its "reason" field.
 */
const ENDED_BY_ERROR = 4;
const WAS_LIST = 5;

/**
 * The data belongs to libmpv and holds only until the next waitEvent on the same player, so it has
 * to be read before that. It is null for events that carry nothing.
 */
export interface MpvEvent {
  readonly event_id: number;
  readonly error: number;
  readonly reply_userdata: number | bigint;
  readonly data: Pointer | null;
}

/**
 * Order and types of the fields must match the C struct: a wrong one shifts all that follow, and
 * koffi reads wrong memory without an error.
 */
const eventType = koffi.struct({
  event_id: 'int',
  error: 'int',
  reply_userdata: 'uint64_t',
  data: 'void *',
});
const propertyType = koffi.struct({ name: 'str', format: 'int', data: 'void *' });
const logType = koffi.struct({ prefix: 'str', level: 'str', text: 'str', log_level: 'int' });
const startFileType = koffi.struct({ playlist_entry_id: 'int64_t' });
const hookType = koffi.struct({ name: 'str', id: 'uint64_t' });
const endFileType = koffi.struct({
  reason: 'int',
  error: 'int',
  playlist_entry_id: 'int64_t',
  playlist_insert_id: 'int64_t',
  playlist_insert_num_entries: 'int',
});
/**
 * In C the value is a union of 8 bytes. Declared as a pointer it fits lists and maps, while a
 * number in it has to be decoded from the address of the node.
 */
const nodeType = koffi.struct({ value: 'void *', format: 'int' });
const nodeListType = koffi.struct({ num: 'int', values: 'void *', keys: 'void *' });

export type Libmpv = ReturnType<typeof loadLibmpv>;

/** The calls of libmpv's client and render interfaces that we use. */
export function loadLibmpv() {
  const library = openLibrary();
  // The type parameter is only a promise to TypeScript, while the C text decides how values are
  // converted. Nothing compares the two, so they have to be changed together.
  const declare = <Call extends (...values: never[]) => unknown>(declaration: string) =>
    library.func(declaration) as unknown as KoffiFunc<Call>;

  // All functions are looked up here, so a library without one of them fails at loading and not in
  // the middle of a film.
  return {
    create: declare<() => Pointer | null>('void *mpv_create()'),
    initialize: declare<(mpv: Pointer) => number>('int mpv_initialize(void *mpv)'),
    setOption: declare<(mpv: Pointer, name: string, value: string) => number>(
      'int mpv_set_option_string(void *mpv, str name, str value)',
    ),
    errorText: declare<(code: number) => string>('str mpv_error_string(int code)'),
    requestLog: declare<(mpv: Pointer, level: string) => number>(
      'int mpv_request_log_messages(void *mpv, str level)',
    ),
    waitEvent: declare<(mpv: Pointer, seconds: number) => Pointer>(
      'void *mpv_wait_event(void *mpv, double seconds)',
    ),
    /** `words` ends with null. */
    command: declare<(mpv: Pointer, reply: number, words: (string | null)[]) => number>(
      'int mpv_command_async(void *mpv, uint64_t reply, str *words)',
    ),
    setProperty: declare<
      (mpv: Pointer, reply: number, name: string, format: number, value: string[]) => number
    >('int mpv_set_property_async(void *mpv, uint64_t reply, str name, int format, str *value)'),
    getProperty: declare<(mpv: Pointer, reply: number, name: string, format: number) => number>(
      'int mpv_get_property_async(void *mpv, uint64_t reply, str name, int format)',
    ),
    observe: declare<(mpv: Pointer, mark: number, name: string, format: number) => number>(
      'int mpv_observe_property(void *mpv, uint64_t mark, str name, int format)',
    ),
    unobserve: declare<(mpv: Pointer, mark: number) => number>(
      'int mpv_unobserve_property(void *mpv, uint64_t mark)',
    ),
    addHook: declare<(mpv: Pointer, mark: number, name: string, priority: number) => number>(
      'int mpv_hook_add(void *mpv, uint64_t mark, str name, int priority)',
    ),
    continueHook: declare<(mpv: Pointer, hook: number | bigint) => number>(
      'int mpv_hook_continue(void *mpv, uint64_t hook)',
    ),
    createRenderer: declare<(renderer: Pointer, mpv: Pointer, parameters: Pointer) => number>(
      'int mpv_render_context_create(void *renderer, void *mpv, void *parameters)',
    ),
    onUpdate: declare<(renderer: Pointer, callback: Pointer, context: null) => void>(
      'void mpv_render_context_set_update_callback(void *renderer, void *callback, void *context)',
    ),
    update: declare<(renderer: Pointer) => number | bigint>(
      'uint64_t mpv_render_context_update(void *renderer)',
    ),
    render: declare<(renderer: Pointer, parameters: Pointer) => number>(
      'int mpv_render_context_render(void *renderer, void *parameters)',
    ),
  };
}

/**
 * Copies the fields out of libmpv's memory; what "data" points to is not read yet.
 */
export function readEvent(event: Pointer): MpvEvent {
  return koffi.decode(event, eventType) as MpvEvent;
}

/** Property values come as texts; none while the property has no value. */
export function readProperty(data: Pointer): { name: string; text: string | undefined } {
  const property = koffi.decode(data, propertyType) as {
    name: string;
    format: number;
    data: Pointer | null;
  };
  // Without a value the format is another one, and the data must not be read as text.
  const known = property.format === MPV_FORMAT_STRING && property.data !== null;
  return {
    name: property.name,
    text: known ? (koffi.decode(property.data, 'str') as string) : undefined,
  };
}

export function readLogLine(data: Pointer): { prefix: string; level: string; text: string } {
  return koffi.decode(data, logType) as { prefix: string; level: string; text: string };
}

/**
 * Turned into a number, as koffi may give a bigint for 64 bits, and a bigint never strictly equals
 * a number.
 */
export function readStartedEntry(data: Pointer): number {
  const start = koffi.decode(data, startFileType) as { playlist_entry_id: number | bigint };
  return Number(start.playlist_entry_id);
}

/**
 * The id stays as it came, since continueHook takes both kinds.
 */
export function readHook(data: Pointer): { name: string; id: number | bigint } {
  return koffi.decode(data, hookType) as { name: string; id: number | bigint };
}

/**
 * At most one of the two optional fields is set, as each belongs to another reason for the end.
 */
export interface EndedEntry {
  readonly entry: number;
  /** What ended it before its time; none when it was no error. */
  readonly error: number | undefined;
  /** It was a list, and this is the last of the entries that take its place. */
  readonly lastListed: number | undefined;
}

export function readEndedEntry(data: Pointer): EndedEntry {
  const end = koffi.decode(data, endFileType) as {
    reason: number;
    error: number;
    playlist_entry_id: number | bigint;
    playlist_insert_id: number | bigint;
    playlist_insert_num_entries: number;
  };
  // The entries of a list get ids in a row: 3 entries from id 5 on end with 5 + 3 - 1 = 7. For
  // other reasons the result means nothing and is left out below.
  const lastListed = Number(end.playlist_insert_id) + end.playlist_insert_num_entries - 1;
  return {
    entry: Number(end.playlist_entry_id),
    error: end.reason === ENDED_BY_ERROR ? end.error : undefined,
    lastListed: end.reason === WAS_LIST ? lastListed : undefined,
  };
}

/** The answer of "loadfile" is a map with one whole number: the id of the new entry. */
export function readLoadedEntry(data: Pointer): number | undefined {
  const node = koffi.decode(data, nodeType) as { value: Pointer | null; format: number };
  // libmpv's number for the format of a map.
  const MAP = 8;
  if (node.format !== MAP || node.value === null) return undefined;
  const list = koffi.decode(node.value, nodeListType) as { num: number; values: Pointer };
  // The value stands at the start of a node, so the address of the first node is also that of its
  // number. The key isn't compared; an empty map gives undefined.
  return list.num > 0 ? Number(koffi.decode(list.values, 'int64_t') as number | bigint) : undefined;
}

/**
 * Goes through the names of this platform until one loads. On a platform without names it throws
 * at once, with an empty list in the message.
 */
function openLibrary(): LibraryHandle {
  const names = LIBRARY_NAMES[process.platform] ?? [];
  for (const name of names) {
    try {
      return koffi.load(name);
    } catch {
      // The next name may be the one this system uses.
    }
  }
  throw new Error(`libmpv was not found (looked for ${names.join(', ')}). Install mpv's library.`);
}
