import { decodeEntities, HTML_ENTITIES } from '../../platform/markup/decode_entities.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';
import { isSameChannel } from './station.ts';

/** What is kept of a channel outside the catalogue. The backend knows favourites by their ids alone. */
export interface StoredChannel {
  readonly id: string;
  readonly name?: string;
  /** Tells channels apart that are called alike. */
  readonly groupName?: string;
}

/** A playlist's channel is known by the address of its stream. */
const ADDRESS_MARK = ':m3u_';
const ADDRESS_TAIL = /[?#|].*$/s;
/** In which form a stream is sent: "7.ts", "7.m3u8" and "7/index.m3u8" are one. */
const FORM = /(?:\/(?:index|playlist))?\.(?:m3u8|ts)$/;
const STREAM_NUMBER = /^\d+(?:\.\w+)?$/;

/**
 * What channels that left the catalogue are now, by their stored ids. A playlist's addresses hold the user's
 * password: when that changes all ids do, but the name and the end of the address still tell the channel. A renamed
 * one is the stream that is called as before in its folder, if that is the same station. Where no name is known the end
 * is enough if it is a number, as panels give one to each stream.
 */
export async function findMovedChannels(
  catalog: LiveCatalogDb,
  stored: readonly StoredChannel[],
): Promise<ReadonlyMap<string, LiveChannel>> {
  const gone = stored
    .filter(
      ({ id, name }) =>
        id.includes(ADDRESS_MARK) && (name !== undefined || STREAM_NUMBER.test(endingOf(id))),
    )
    // Earlier versions kept names as they were written for a web page.
    .map((channel) => ({
      ...channel,
      name: channel.name && decodeEntities(channel.name, HTML_ENTITIES),
    }));
  const moved = new Map<string, LiveChannel>();
  for (const sourceId of new Set(gone.map(sourceIdOf))) {
    const wanted = gone.filter((channel) => sourceIdOf(channel) === sourceId);
    if (!(await catalog.hasChannels([sourceId]))) continue;
    const names = wanted.flatMap(({ name }) => name ?? []);
    const named = await catalog.channelsNamed(sourceId, names);
    const renamed: StoredChannel[] = [];
    for (const channel of wanted) {
      const called = named.filter(
        ({ id, name }) => name === channel.name && endingOf(id) === endingOf(channel.id),
      );
      const ofGroup = called.filter(({ groupName }) => groupName === channel.groupName);
      const [present, ...others] = called.length > 1 ? ofGroup : called;
      if (called.length === 0) renamed.push(channel);
      else if (present && others.length === 0) moved.set(channel.id, present);
    }
    const streams = await findStreams(catalog, sourceId, renamed);
    for (const { id, name } of renamed) {
      const stream = streams.get(streamOf(id).name);
      const isSame = stream && (name === undefined || isSameChannel(name, stream.name));
      if (isSame) moved.set(id, stream);
    }
  }
  return moved;
}

/**
 * What is called like these streams in the folder of most channels, by that. Elsewhere it tells nothing: "one/720.m3u8"
 * and "two/720.m3u8" are two, and so are "play?id=1" and "play?id=2".
 */
async function findStreams(
  catalog: LiveCatalogDb,
  sourceId: string,
  wanted: readonly StoredChannel[],
): Promise<ReadonlyMap<string, LiveChannel | undefined>> {
  const streams = new Map<string, LiveChannel | undefined>();
  if (wanted.length === 0) return streams;
  const all = await catalog.idsBeginningWith(sourceId + ADDRESS_MARK);
  // The middle one lies where most do.
  const { folder } = streamOf(all.middle);
  const { count } = await catalog.idsBeginningWith(folder);
  if (count <= (all.count + 1) / 2) return streams;
  const starts = wanted.map(({ id }) => folder + streamOf(id).name);
  for (const channel of await catalog.channelsBeginningWith(starts)) {
    const { name } = streamOf(channel.id);
    streams.set(name, streams.has(name) ? undefined : channel);
  }
  return streams;
}

function sourceIdOf({ id }: StoredChannel): string {
  return id.slice(0, id.indexOf(ADDRESS_MARK));
}

/** The last part of the path of its address. */
function endingOf(id: string): string {
  const address = id.replace(ADDRESS_TAIL, '');
  return address.slice(address.lastIndexOf('/') + 1);
}

/** Where its stream lies, and what it's called there. */
function streamOf(id: string): { readonly folder: string; readonly name: string } {
  const address = id.replace(ADDRESS_TAIL, '').replace(FORM, '');
  const start = address.lastIndexOf('/') + 1;
  return { folder: address.slice(0, start), name: address.slice(start) };
}
