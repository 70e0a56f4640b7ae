import { decodeEntities, HTML_ENTITIES } from '../../platform/markup/decode_entities.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';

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
const STREAM_NUMBER = /^\d+(?:\.\w+)?$/;

/**
 * What channels that left the catalogue are now, by their stored ids. A playlist's addresses hold the user's
 * password: when that changes all ids do, but the name and the end of the address still tell the channel. Where
 * no name is known the end is enough if it is a number, as panels give one to each stream.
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
    const names = wanted.flatMap(({ name }) => name ?? []);
    const endings = wanted.flatMap(({ id, name }) => (name === undefined ? endingOf(id) : []));
    const alike = new Map<string, LiveChannel[]>();
    const add = (channel: LiveChannel, key: string): void =>
      void alike.set(key, [...(alike.get(key) ?? []), channel]);
    for (const channel of await catalog.channelsNamed(sourceId, names)) {
      add(channel, keyOf(channel));
    }
    for (const channel of await catalog.channelsEndingIn(sourceId, endings)) {
      add(channel, keyOf({ id: channel.id }));
    }
    for (const channel of wanted) {
      const found = alike.get(keyOf(channel)) ?? [];
      const ofGroup = found.filter(({ groupName }) => groupName === channel.groupName);
      const [present, ...others] = found.length > 1 ? ofGroup : found;
      if (present && others.length === 0) moved.set(channel.id, present);
    }
  }
  return moved;
}

/** What a channel is known by, wherever its playlist lies. */
function keyOf({ id, name = '' }: StoredChannel): string {
  return `${endingOf(id)}\n${name}`;
}

function sourceIdOf({ id }: StoredChannel): string {
  return id.slice(0, id.indexOf(ADDRESS_MARK));
}

/** The last part of the path of its address. */
function endingOf(id: string): string {
  const address = id.replace(ADDRESS_TAIL, '');
  return address.slice(address.lastIndexOf('/') + 1);
}
