import { decodeEntities, HTML_ENTITIES } from '../../platform/markup/decode_entities.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';
import { isSameStation } from './station.ts';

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
 * What channels that left the catalogue are now, by their stored ids. A playlist's addresses hold the user's password, and
 * mostly a number for each stream: both may change. So a number that tells another name counts only where no channel of
 * the old name is left, and after a new login only for the same station. Where no name is known it is enough.
 */
export async function findMovedChannels(
  catalog: LiveCatalogDb,
  stored: readonly StoredChannel[],
): Promise<ReadonlyMap<string, LiveChannel>> {
  const gone = stored
    .filter(
      ({ id, name }) =>
        id.includes(ADDRESS_MARK) && (name !== undefined || STREAM_NUMBER.test(streamOf(id).name)),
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
    const calledLike = ({ name }: StoredChannel) => named.filter((other) => other.name === name);
    const renamed = wanted.filter((channel) => !calledLike(channel).some(hasStreamOf(channel)));
    const streams = await findStreams(catalog, sourceId, renamed);
    for (const channel of wanted) {
      const numbered = streams.get(streamOf(channel.id).name);
      const found = whichIsNow(channel, calledLike(channel), numbered);
      if (found) moved.set(channel.id, found);
    }
  }
  return moved;
}

/** Chosen from what is called as before and what has its number now. */
function whichIsNow(
  channel: StoredChannel,
  called: readonly LiveChannel[],
  numbered: LiveChannel | undefined,
): LiveChannel | undefined {
  const { id, name, groupName } = channel;
  if (numbered) {
    const isSameLogin = streamOf(numbered.id).folder === streamOf(id).folder;
    const isEnough = name === undefined || (isSameLogin && called.length === 0);
    if (isEnough || isSameStation(name, numbered.name)) {
      // In another group a spare copy may still be called as before.
      return onlyOne(called.filter(isInGroup(numbered.groupName))) ?? numbered;
    }
  }
  const ofStream = called.filter(hasStreamOf(channel));
  const closest = ofStream.length > 0 ? ofStream : called;
  return onlyOne(closest) ?? onlyOne(closest.filter(isInGroup(groupName)));
}

function onlyOne([first, ...others]: readonly LiveChannel[]): LiveChannel | undefined {
  return others.length === 0 ? first : undefined;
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

function isInGroup(name: string | undefined): (channel: LiveChannel) => boolean {
  return ({ groupName }) => groupName === name;
}

function hasStreamOf({ id }: StoredChannel): (channel: LiveChannel) => boolean {
  const { name } = streamOf(id);
  return (channel) => streamOf(channel.id).name === name;
}

/** Where its stream lies, and what it's called there. */
function streamOf(id: string): { readonly folder: string; readonly name: string } {
  const address = id.replace(ADDRESS_TAIL, '').replace(FORM, '');
  const start = address.lastIndexOf('/') + 1;
  return { folder: address.slice(0, start), name: address.slice(start) };
}
