import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { homesOf } from './channel_home.ts';
import { type FoundChannel, type GuideChannelNames, Namesakes } from './namesakes.ts';
import { otherNamesOf, shorterNamesOf } from './similar_names.ts';
import { namesOfGuideChannel, type StationName } from './station_name.ts';

/** Finds the channels of one guide by what others call them. */
export class EpgChannelMatchIndex {
  private readonly stations = new Map<string, Namesakes>();
  /** Long names without a word; none where several begin or end so. */
  private readonly shortened = new Map<string, Namesakes | undefined>();

  constructor(channels: Iterable<GuideChannelNames>) {
    for (const channel of channels) {
      for (const displayName of channel.displayNames) {
        for (const name of namesOfGuideChannel(displayName)) this.add(channel, name);
      }
    }
  }

  /** The channels that may be a live channel with these names, the likeliest first. Earlier names count first. */
  find(names: readonly StationName[], channel: EpgChannelRef): readonly FoundChannel[] {
    let anywhere: readonly FoundChannel[] = [];
    for (const [name, namesakes] of this.namesakesOf(names)) {
      if (!namesakes) continue;
      const found = namesakes.findFor(name, channel);
      if (found.length > 0) return found;
      // "TNT SPORTS" in "UK GENERAL" is the British "TNT Sports 1" rather than the Mexican "TNT Sports".
      if (anywhere.length === 0 && homesOf(channel, name.words).length === 0)
        anywhere = namesakes.findAnywhere(name);
    }
    if (anywhere.length > 0) return anywhere;
    for (const name of names) {
      const found = this.stations.get(name.key)?.findAbroad(name) ?? [];
      if (found.length > 0) return found;
    }
    return [];
  }

  private *namesakesOf(
    names: readonly StationName[],
  ): Generator<readonly [StationName, Namesakes | undefined], void> {
    for (const name of names) yield [name, this.stations.get(name.key)];
    for (const name of names.flatMap(otherNamesOf)) yield [name, this.stations.get(name.key)];
    for (const name of names) yield [name, this.shortened.get(name.key)];
    for (const name of names.flatMap((each) => shorterNamesOf(each, 2))) {
      // What stands behind "Sky Sports Main" tells its channels apart.
      if (!this.shortened.has(name.key)) yield [name, this.stations.get(name.key)];
    }
  }

  private add(channel: GuideChannelNames, name: StationName): void {
    const known = this.stations.get(name.key);
    const namesakes = known ?? new Namesakes();
    if (!known) this.stations.set(name.key, namesakes);
    namesakes.add(channel, name);
    for (const { key } of shorterNamesOf(name)) {
      const isShared = this.shortened.has(key) && this.shortened.get(key) !== namesakes;
      this.shortened.set(key, isShared ? undefined : namesakes);
    }
  }
}
