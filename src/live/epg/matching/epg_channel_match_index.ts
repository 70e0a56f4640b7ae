import type { EpgChannelRef } from '../epg_channel_ref.ts';
import { isCountryTag } from './channel_home.ts';
import { haveSameNumbers, withoutSpareNumbers } from './have_same_numbers.ts';
import { type GuideChannelNames, Namesakes } from './namesakes.ts';
import { normalizeStationName, stripGuideNameTokens } from './normalize_guide_name.ts';

const MIN_SCORE = 50;
const MAX_LENGTH_PENALTY = 20;
/** Of "EX-YU: NOVA". */
const EX_YU = /\bex yu\b/;
/** Of "Canal+ 1" and "Movistar Plus+ 2", which are no "+1". */
const PLUS_OF_NAME = /(?: plus)?(?<=[\p{L}])\+ (?=\d)/giu;

interface Entry {
  readonly name: string;
  /** As the guide writes it. */
  readonly displayName: string;
  readonly tokens: readonly string[];
  readonly namesakes: Namesakes;
}

/** Finds the channels of one guide by what others call them. */
export class EpgChannelMatchIndex {
  private readonly byName = new Map<string, Entry>();
  private readonly byStrippedName = new Map<string, Entry>();
  /** By stripped name without spare numbers; none where only these tell channels apart: "Boxing #1", "Boxing #2". */
  private readonly byStation = new Map<string, Entry | undefined>();
  private readonly entries: Entry[] = [];
  /** By token, where the entries are that have it. */
  private readonly places = new Map<string, number[]>();

  constructor(channels: Iterable<GuideChannelNames>) {
    for (const channel of channels) {
      for (const displayName of channel.displayNames) this.add(channel, displayName);
    }
    for (const entry of this.entries) this.addWithoutPlus(entry);
  }

  /** The channels that have this normalised name. Of several the one from where the live channel is. */
  findByName(name: string, channel: EpgChannelRef): readonly string[] {
    return this.byName.get(name)?.namesakes.findFor(channel) ?? [];
  }

  /**
   * The channels that are called most alike, if they are alike enough. Earlier names count first; each is given with
   * the text that it was normalised from.
   */
  findSimilar(names: ReadonlyMap<string, string>, channel: EpgChannelRef): readonly string[] {
    const stations = new Map(
      [...new Set(names.values())].map((written) => [written, stationNameOf(written)]),
    );
    const named = this.findNamed(names, stations);
    if (named) return named.namesakes.findFor(channel);
    for (const [written, station] of stations) {
      const untagged = this.findUntagged(written, station, channel);
      if (untagged.length > 0) return untagged;
    }
    return this.findLike(names)?.namesakes.findFor(channel) ?? [];
  }

  private findNamed(
    names: ReadonlyMap<string, string>,
    stations: ReadonlyMap<string, string>,
  ): Entry | undefined {
    for (const [written, station] of stations) {
      const entry = this.findStation(written, station);
      if (entry) return entry;
    }
    for (const name of names.keys()) {
      const entry = this.byStrippedName.get(name);
      if (entry) return entry;
    }
    return undefined;
  }

  /**
   * The channels that have this name without the country before or behind it: "DE: RTL" and "RTL (DE)" are "RTL". Only
   * those of that country, or of one that speaks alike, since one word may be the name of others elsewhere.
   */
  private findUntagged(
    written: string,
    station: string,
    channel: EpgChannelRef,
  ): readonly string[] {
    const words = station.replace(EX_YU, 'exyu').split(' ');
    const names = [
      ...(isCountryTag(words[0]!) ? [words.slice(1)] : []),
      ...(isCountryTag(words.at(-1)!) ? [words.slice(0, -1)] : []),
    ];
    return names.flatMap(
      (name) => this.findStation(written, name.join(' '))?.namesakes.findAtHome(channel) ?? [],
    );
  }

  private findLike(names: ReadonlyMap<string, string>): Entry | undefined {
    let best: Entry | undefined;
    let bestScore = MIN_SCORE - 1;
    for (const [name, written] of names) {
      const tokens = name.split(' ');
      for (const entry of this.entriesLike(tokens)) {
        const score = scoreOf(name, tokens, entry);
        if (score <= bestScore || !haveSameNumbers(written, entry.displayName)) continue;
        [best, bestScore] = [entry, score];
      }
    }
    return best;
  }

  /** "Cinema (Backup 2)" is "Cinema", or "Cinema (17)" of a guide that counts its channels, but not "Cinema 2". */
  private findStation(written: string, station: string): Entry | undefined {
    const entry = this.byStation.get(station);
    return entry && haveSameNumbers(written, entry.displayName) ? entry : undefined;
  }

  private add(channel: GuideChannelNames, displayName: string): void {
    const name = normalizeStationName(displayName);
    if (name === '') return;
    addNamed(this.byName, name, displayName, channel);
    const stripped = stripGuideNameTokens(name);
    const entry =
      stripped === '' ? undefined : addNamed(this.byStrippedName, stripped, displayName, channel);
    if (!entry) return;
    const place = this.entries.push(entry) - 1;
    this.addStation(entry);
    for (const token of new Set(entry.tokens)) {
      const places = this.places.get(token);
      if (places) places.push(place);
      else this.places.set(token, [place]);
    }
  }

  private addStation(entry: Entry): void {
    const station = stationNameOf(entry.displayName);
    const first = this.byStation.get(station);
    if (station !== '' && !this.byStation.has(station)) this.byStation.set(station, entry);
    else if (first && isToldApartByNumber(first, entry)) this.byStation.set(station, undefined);
  }

  /** "Canal 1" may be "Canal+ 1" unless it is there itself. */
  private addWithoutPlus(entry: Entry): void {
    const displayName = entry.displayName.replace(PLUS_OF_NAME, ' ');
    if (displayName === entry.displayName) return;
    const station = stationNameOf(displayName);
    if (!this.byStation.has(station)) this.byStation.set(station, { ...entry, displayName });
  }

  /** Those that share two words with the name, in their order. */
  private entriesLike(tokens: readonly string[]): Entry[] {
    const known = tokens.filter((token) => this.places.has(token));
    if (known.length < 2) return [];
    // Half the channels are called "sport" or "1": who shares only that word need not be looked at.
    const common = this.mostCommon(known);
    const shared = new Map<number, number>();
    for (const token of known) {
      if (token === common) continue;
      for (const place of this.places.get(token) ?? []) {
        shared.set(place, (shared.get(place) ?? 0) + 1);
      }
    }
    return [...shared]
      .toSorted(([a], [b]) => a - b)
      .flatMap(([place, count]) => {
        const entry = this.entries[place];
        const isLike = count > 1 || (common !== undefined && entry?.tokens.includes(common));
        return entry && isLike ? [entry] : [];
      });
  }

  /** Of the words that stand in the name once. */
  private mostCommon(tokens: readonly string[]): string | undefined {
    let common: string | undefined;
    let mostPlaces = 0;
    for (const token of tokens) {
      const { length } = this.places.get(token) ?? [];
      if (length <= mostPlaces || tokens.indexOf(token) !== tokens.lastIndexOf(token)) continue;
      [common, mostPlaces] = [token, length];
    }
    return common;
  }
}

/** Answers the entry if nothing was called so before. */
function addNamed(
  entries: Map<string, Entry>,
  name: string,
  displayName: string,
  channel: GuideChannelNames,
): Entry | undefined {
  const known = entries.get(name);
  if (!known) {
    const namesakes = new Namesakes(name, channel);
    const entry = { name, displayName, tokens: name.split(' '), namesakes };
    entries.set(name, entry);
    return entry;
  }
  // "Cinema (2)" isn't "Cinema 2".
  const isNamesake =
    known.displayName === displayName || haveSameNumbers(known.displayName, displayName);
  if (isNamesake) known.namesakes.add(channel);
  return undefined;
}

function stationNameOf(written: string): string {
  return stripGuideNameTokens(normalizeStationName(withoutSpareNumbers(written)));
}

function isToldApartByNumber(one: Entry, other: Entry): boolean {
  const [name, otherName] = [one, other].map(({ displayName }) => withoutSpareNumbers(displayName));
  return one.namesakes.first !== other.namesakes.first && name === otherName;
}

function scoreOf(name: string, tokens: readonly string[], entry: Entry): number {
  const shared = tokens.filter((token) => entry.tokens.includes(token)).length;
  const isContained = name.includes(entry.name) || entry.name.includes(name);
  if (!isContained && shared < Math.min(tokens.length, entry.tokens.length)) return 0;
  const lengthDifference = Math.abs(name.length - entry.name.length);
  return (
    20 * shared +
    (isContained ? 20 : 0) -
    5 * Math.abs(tokens.length - entry.tokens.length) -
    Math.min(lengthDifference, MAX_LENGTH_PENALTY)
  );
}
