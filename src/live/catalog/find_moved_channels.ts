import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { LiveCatalogDb } from './live_catalog_db.ts';

/** What is kept of a channel outside the catalogue. The backend knows favourites by their ids alone. */
export interface StoredChannel {
  readonly id: string;
  readonly name?: string;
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
    .filter(({ id }) => id.includes(ADDRESS_MARK))
    .map((channel) => ({ ...channel, ending: endingOf(channel) }))
    .filter(({ name, ending }) => name !== undefined || STREAM_NUMBER.test(ending));
  const moved = new Map<string, LiveChannel>();
  for (const sourceId of new Set(gone.map(sourceIdOf))) {
    const wanted = gone.filter((channel) => sourceIdOf(channel) === sourceId);
    const alike = await catalog.channelsCalled(sourceId, {
      names: wanted.flatMap(({ name }) => name ?? []),
      endings: wanted.flatMap(({ name, ending }) => (name === undefined ? ending : [])),
    });
    const byEnding = new Map<string, LiveChannel[]>();
    for (const channel of alike) {
      const ending = endingOf(channel);
      byEnding.set(ending, [...(byEnding.get(ending) ?? []), channel]);
    }
    for (const { id, name, ending } of wanted) {
      const ended = byEnding.get(ending) ?? [];
      const found = ended.filter((channel) => name === undefined || channel.name === name);
      if (found.length === 1) moved.set(id, found[0]!);
    }
  }
  return moved;
}

function sourceIdOf({ id }: StoredChannel): string {
  return id.slice(0, id.indexOf(ADDRESS_MARK));
}

/** The last part of the path of its address. */
function endingOf({ id }: StoredChannel): string {
  const address = id.replace(ADDRESS_TAIL, '');
  return address.slice(address.lastIndexOf('/') + 1);
}
