import type { EpgChannelRef } from '../epg_channel_ref.ts';
import {
  type ChannelHome,
  COUNTRYMAN,
  FOREIGN,
  homeIn,
  homesOf,
  likelyHomeOf,
  nearnessOf,
  SPEAKS_ALIKE,
  UNKNOWN,
} from './channel_home.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';
import { PLUS, type StationName } from './station_name.ts';

export interface GuideChannelNames {
  readonly channelKey: string;
  readonly displayNames: readonly string[];
}

/** A channel of a guide that may be a live channel. */
export interface FoundChannel {
  readonly channelKey: string;
  /** Among those of all guides the highest counts first. */
  readonly likeness: number;
}

interface Namesake {
  readonly channel: GuideChannelNames;
  readonly written: string;
  readonly isCounted: boolean;
  readonly tags: string[];
  /** Whether it's also called so without a tag: "CNN", not "CNN US". */
  isPlain: boolean;
  home?: ChannelHome;
}

/** For a live channel it's Arabic, but guides end their ids in countries. */
const ARGENTINE = /\.ar$/i;
const BEFORE_NUMBER = / (?=\d)/g;
/** "Canal 1" may be "Canal+ 1", but "ESPN+ 2" isn't "ESPN2". */
const PLUS_AND_NUMBER = / \+\d/;
/** "TV 2", "Kanal 5" and "beIN Sports 1" are other stations in each country, but "TNT Sports 1" and "ITV 1" aren't. */
const NUMBERED_EVERYWHERE =
  /^(?:(?:arena|bein|canal \+|digi|eleven|fox|nova|sky|v) )?(?:tv|sports?|[ck]anal)\d{1,2}(?: \+| sport\d?)?$/;

const HIGHEST_LIKENESS = 3;

/** The channels of a guide that are called alike, in its order: each country may have one. */
export class Namesakes {
  private readonly all: Namesake[] = [];

  /** All of them before any is looked for. */
  add(channel: GuideChannelNames, { words, tags, isCounted }: StationName): void {
    const last = this.all.at(-1);
    const isPlain = tags.length === 0;
    // It may be called "TF1" and "TF1 (FR)".
    if (last?.channel === channel) {
      last.tags.push(...tags);
      last.isPlain ||= isPlain;
    } else {
      this.all.push({ channel, written: spellingOf(words), isCounted, tags: [...tags], isPlain });
    }
  }

  /**
   * Which may be a live channel of this name, the likeliest first: those from where it is, or else in its language,
   * before those that don't tell. Those from elsewhere are other stations as a rule.
   */
  findFor(name: StationName, channel: EpgChannelRef): readonly FoundChannel[] {
    const written = spellingOf(name.words);
    const namesakes = this.spelledLike(name);
    const homes = homesOf(channel, name.words);
    if (homes.length > 0) {
      const near = nearestToFirst(namesakes, homes, written);
      if (near.length > 0) return near;
      // "NL: BBC ONE" may be the British one: its id may say so, though the guide has another.
      return nearest(namesakes, homeIn(channel.epgChannelId ?? '', name.words), written);
    }
    const likelyHome = likelyHomeOf(channel, name.words);
    return likelyHome.countries.length > 0
      ? nearest(namesakes, likelyHome, written)
      : this.findAnywhere(name);
  }

  /** Where nothing says for certain where it is, the first has the name: words that only hint at it rule nobody out. */
  findAnywhere(name: StationName): readonly FoundChannel[] {
    const written = spellingOf(name.words);
    const namesakes = this.spelledLike(name);
    const alike = namesakes.filter((each) => each.written === written);
    const first = alike.find(({ isPlain }) => isPlain) ?? alike[0] ?? namesakes[0];
    const anywhere = first ? nearest(namesakes, homeOfNamesake(first), written) : [];
    // Another guide may have the one from where the group hints at.
    return anywhere.map((each) => ({ ...each, likeness: each.likeness - HIGHEST_LIKENESS }));
  }

  /** What only one country has is the same everywhere, if it's spelled alike: "NL: BBC ONE", but not "ES: TELECINCO". */
  findAbroad(name: StationName): readonly FoundChannel[] {
    // One word may be anything, unless only the group tells a country: "CNN" among "DE| NEWS".
    if (name.words.length === 1 && name.tags.length > 0) return [];
    const namesakes = this.spelledLike(name);
    const countries = new Set(namesakes.flatMap((each) => homeOfNamesake(each).countries[0] ?? []));
    if (countries.size !== 1) return [];
    const written = spellingOf(name.words);
    if (NUMBERED_EVERYWHERE.test(written)) return [];
    return namesakes
      .filter((each) => each.written === written)
      .map(({ channel: { channelKey } }) => ({ channelKey, likeness: -1 }));
  }

  /** "M6 (2)" may be "M6 (17)", but "Boxing #3" is none of "Boxing #1" and "Boxing #2". */
  private spelledLike({ words, isCounted }: StationName): readonly Namesake[] {
    const hasSeveral = this.all.filter((each) => each.isCounted).length > 1;
    if (isCounted && hasSeveral) return [];
    return PLUS_AND_NUMBER.test(spellingOf(words))
      ? this.all.filter(({ written }) => written.includes(PLUS))
      : this.all;
  }
}

/** "TV2" is spelled like "TV 2", but "NTV" not like "n-tv". */
function spellingOf(words: readonly string[]): string {
  return words.join(' ').replaceAll(BEFORE_NUMBER, '');
}

function homeOfNamesake(namesake: Namesake): ChannelHome {
  return (namesake.home ??= homeOfGuideChannel(namesake.channel, namesake.tags));
}

/** The country beside its name, or else that of its id: "RTL.de". */
export function homeOfGuideChannel(
  { channelKey, displayNames }: GuideChannelNames,
  tags: readonly string[],
): ChannelHome {
  const told = homeIn(tags.join(' '), []);
  if (told.countries.length > 0) return told;
  const nameWords = normalizeGuideName(displayNames.join(' ')).split(' ');
  return homeIn(channelKey.replace(ARGENTINE, '$& argentina'), nameWords);
}

/** Those near the first of these homes that any is from, or else the last. Another guide may know a likelier one. */
function nearestToFirst(
  namesakes: readonly Namesake[],
  homes: readonly ChannelHome[],
  written: string,
): readonly FoundChannel[] {
  const first = homes.findIndex((home) =>
    namesakes.some((each) => nearnessOf(home, homeOfNamesake(each)) === COUNTRYMAN),
  );
  const place = first < 0 ? homes.length - 1 : first;
  return nearest(namesakes, homes[place]!, written).map((each) => ({
    ...each,
    likeness: each.likeness - place / homes.length,
  }));
}

/** Those from there, or else in its language, before those that don't tell. */
function nearest(
  namesakes: readonly Namesake[],
  home: ChannelHome,
  written: string,
): readonly FoundChannel[] {
  const nearness = namesakes.map((each) => nearnessOf(home, homeOfNamesake(each)));
  const highest = Math.max(...nearness);
  const wanted = [...new Set([highest, UNKNOWN])].filter((each) => each > FOREIGN);
  // "CNN" is rather "CNN" than "CNN US".
  return [true, false].flatMap((isPlain) =>
    wanted.flatMap((near) => {
      // Another guide may have the station of that very country.
      const isSure = near === highest && near !== SPEAKS_ALIKE;
      return namesakes
        .filter((each, at) => each.isPlain === isPlain && nearness[at] === near)
        .map((each) => ({
          channelKey: each.channel.channelKey,
          likeness: (isSure ? 2 : 0) + (each.written === written ? 1 : 0),
        }));
    }),
  );
}
