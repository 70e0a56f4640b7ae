/*
 * Sorts channels with a merge sort that gives way to other work between its steps. The list is cut
 * into runs that are sorted one by one, then neighbouring runs are merged in rounds until one is
 * left. 12,000 channels give runs of 5,000, 5,000 and 2,000, then 10,000 and 2,000, then one. The
 * list passed in isn't changed.
 */
import { nextTurn } from '../../../platform/frames/next_turn.ts';
import type { LiveChannel } from '../../offer/live_channel.ts';

const RUN_LENGTH = 5_000;

interface Sortable {
  readonly key: string;
  readonly channel: LiveChannel;
}

/** By group and name. A hundred thousand channels are sorted in short turns, so that nothing else waits. */
export async function sortChannels(channels: readonly LiveChannel[]): Promise<LiveChannel[]> {
  let runs: Sortable[][] = [];
  for (let at = 0; at < channels.length; at += RUN_LENGTH) {
    const run = channels.slice(at, at + RUN_LENGTH).map(sortable);
    // Compares by code units like `merge` does; a locale order in just one of them would break the
    // merging.
    runs.push(run.toSorted((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0)));
    await nextTurn();
  }
  while (runs.length > 1) {
    const longer: Sortable[][] = [];
    for (let at = 0; at < runs.length; at += 2) {
      // With an odd number of runs the last one has no partner and is merged with an empty one.
      longer.push(merge(runs[at]!, runs[at + 1] ?? []));
      await nextTurn();
    }
    runs = longer;
  }
  return (runs[0] ?? []).map(({ channel }) => channel);
}

function sortable(channel: LiveChannel): Sortable {
  // The separator sorts before all that a name can hold.
  return { key: `${channel.groupName}\0${channel.name}`.toLowerCase(), channel };
}

function merge(left: readonly Sortable[], right: readonly Sortable[]): Sortable[] {
  const merged: Sortable[] = [];
  let next = 0;
  for (const item of left) {
    // Strictly smaller, so for equal keys the left item goes first and channels keep their order
    // from the panel.
    while (next < right.length && right[next]!.key < item.key) merged.push(right[next++]!);
    merged.push(item);
  }
  for (; next < right.length; next++) merged.push(right[next]!);
  return merged;
}
