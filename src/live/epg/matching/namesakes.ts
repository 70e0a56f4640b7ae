import type { EpgChannelRef } from '../epg_channel_ref.ts';
import {
  type ChannelHome,
  countryWordsIn,
  FOREIGN,
  homeIn,
  nearnessOf,
  textsOfHome,
  UNKNOWN,
} from './channel_home.ts';

export interface GuideChannelNames {
  readonly channelKey: string;
  readonly displayNames: readonly string[];
}

interface Namesake {
  readonly channelKey: string;
  readonly home: ChannelHome;
  readonly hasPlus: boolean;
}

/** For a live channel it's Arabic, but guides end their ids in countries. */
const ARGENTINE = /\.ar$/i;
const PLUS = /\+|\bplus\b/i;

/** The channels of a guide that are called alike, in its order: each country may have one. */
export class Namesakes {
  private readonly channels: GuideChannelNames[];
  private read?: readonly Namesake[];

  constructor(
    private readonly name: string,
    readonly first: GuideChannelNames,
  ) {
    this.channels = [first];
  }

  /** All of them before any is looked for. */
  add(channel: GuideChannelNames): void {
    // It may also be called "TF1" and "TF1 HD".
    if (this.channels.at(-1) !== channel) this.channels.push(channel);
  }

  /**
   * Which may be a live channel, the likeliest first: those from where it is, or else in its language, before those that
   * don't tell. Where nothing says where it is, the first has the name, and what only one country has may be anybody's.
   */
  findFor(channel: EpgChannelRef): readonly string[] {
    if (this.channels.length === 1) return [this.first.channelKey];
    const near = this.findAtHome(channel);
    if (near.length > 0) return near;
    // "Discovery.pl" may also be called "Discovery Polska".
    const countries = new Set(this.namesakes.flatMap(({ home }) => home.countries.slice(0, 1)));
    return countries.size > 1 ? [] : keysOf(this.namesakes);
  }

  /** The same, but none from where others live, even if nobody else has the name. */
  findAtHome(channel: EpgChannelRef): readonly string[] {
    const hasPlus = PLUS.test(channel.name);
    const home = this.homeOf(channel);
    if (home) return keysOf(nearest(this.namesakes, home, hasPlus));
    // Words that may mean something else rule nobody out.
    const maybeHome = this.homeIn(countryWordsIn(channel.groupName ?? ''));
    const near = maybeHome.countries.length > 0 ? nearest(this.namesakes, maybeHome, hasPlus) : [];
    return keysOf(near.length > 0 ? near : writtenAlike(this.namesakes, hasPlus).slice(0, 1));
  }

  private get namesakes(): readonly Namesake[] {
    return (this.read ??= this.channels.map(({ channelKey, displayNames }) => ({
      channelKey,
      home: this.homeIn([channelKey.replace(ARGENTINE, '$& argentina'), ...displayNames].join(' ')),
      hasPlus: displayNames.some((name) => PLUS.test(name)),
    })));
  }

  private homeOf(channel: EpgChannelRef): ChannelHome | undefined {
    for (const text of textsOfHome(channel)) {
      const home = this.homeIn(text);
      if (home.countries.length > 0) return home;
    }
    return undefined;
  }

  /** The words of "La 7" and "Italia 1" tell no country. */
  private homeIn(text: string): ChannelHome {
    return homeIn(text, this.name.split(' '));
  }
}

/** Those from there, or else in its language, before those that don't tell. */
function nearest(
  channels: readonly Namesake[],
  home: ChannelHome,
  hasPlus: boolean,
): readonly Namesake[] {
  const nearness = channels.map((channel) => nearnessOf(home, channel.home));
  return [...new Set([Math.max(...nearness), UNKNOWN])]
    .filter((wanted) => wanted > FOREIGN)
    .map((wanted) => channels.filter((_, at) => nearness[at] === wanted))
    .flatMap((alike) => writtenAlike(alike, hasPlus));
}

/** "Sport 1+" isn't "Sport 1" where there are both. */
function writtenAlike(channels: readonly Namesake[], hasPlus: boolean): readonly Namesake[] {
  const alike = channels.filter((channel) => channel.hasPlus === hasPlus);
  return alike.length > 0 ? alike : channels;
}

function keysOf(channels: readonly Namesake[]): readonly string[] {
  return channels.map(({ channelKey }) => channelKey);
}
