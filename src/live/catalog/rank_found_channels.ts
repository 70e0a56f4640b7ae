import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { isVersionWord, plainText, wordsOf, writtenName } from './plain_channel_name.ts';
import { readStation, type Station } from './station.ts';
import { begins, readTyped, type Spellings, type Typed } from './typed_name.ts';

/** Whatever differs first decides. */
type Place = readonly (number | string)[];

/**
 * Channels that are called like the text come before those of such a country or group, those in the viewer's language
 * before others, and "France 3" before "France 3 Alsace". The versions of a channel stay together, as their source
 * orders them; headings come last.
 */
export function rankFoundChannels(
  text: string,
  channels: readonly LiveChannel[],
  languageDistanceOf: (channel: LiveChannel) => number,
): readonly LiveChannel[] {
  const typed = readTyped(text);
  const stations = new Map<string, Station>();
  const firstNumbers = new Map<Station, number>();
  const found = channels.map((channel) => {
    const key = writtenName(channel.name);
    const station = stations.get(key) ?? readStation(channel.name, key);
    stations.set(key, station);
    firstNumbers.set(station, Math.min(firstNumbers.get(station) ?? Infinity, numberOf(channel)));
    return { channel, station };
  });
  const placeOf = (channel: LiveChannel, station: Station): Place => [
    isHeading(channel) ? 1 : 0,
    ...unlikenessOf(channel, station, typed),
    typed.hasWrittenNumber && station.written !== typed.written ? 1 : 0,
    languageDistanceOf(channel),
    hasWholeWords(station, typed) ? 0 : 1,
    station.written === typed.written ? 0 : 1,
    missingVersions(typed, channel.name),
    // "BBC One London" has "bbc 1" in one piece, but "BBC Radio 1" hasn't.
    station.plain.includes(typed.plain) ? 0 : 1,
    station.plain.length,
    firstNumbers.get(station) ?? Infinity,
    station.key,
    numberOf(channel),
    channel.name,
  ];
  return found
    .map(({ channel, station }) => ({ channel, place: placeOf(channel, station) }))
    .toSorted((a, b) => comparePlaces(a.place, b.place))
    .map(({ channel }) => channel);
}

/** First the name that was typed, then the same with its country, then what has the typed versions and words. */
function unlikenessOf({ name, groupName }: LiveChannel, station: Station, typed: Typed): Place {
  if (station.plain === typed.plain) return [0, 0, 0];
  const isFrom = (country: string): boolean =>
    station.wordsWithCountry.includes(country) || wordsOf(plainText(groupName)).includes(country);
  const beside = typed.besideCountry.find(({ plain }) => plain === station.plain);
  if (beside && isFrom(beside.country)) return [1, 0, 0];
  const missing = missingVersions(typed, `${name} ${groupName}`);
  return [2, missing, wordsUnlikenessOf(station, typed, isFrom)];
}

/** From 0, where the name has all words or their beginnings, to 3, where only the group has them. */
function wordsUnlikenessOf(
  station: Station,
  { spellings, joined, countries, last }: Typed,
  isFrom: (country: string) => boolean,
): number {
  const hasAll = (all: Spellings, has: (word: string) => boolean): boolean =>
    all.some((words) => words.every((word) => isVersionWord(word) || has(word)));
  const isBegun = (word: string): boolean => station.spellings.some((words) => begins(words, word));
  const isMeant = (word: string): boolean => {
    if (!countries.has(word)) return isBegun(word);
    // Only the last word may be half typed: "pl sport" isn't "Planet Sport".
    return isFrom(word) || (word === last ? isBegun(word) : station.words.has(word));
  };
  if (hasAll(spellings, isMeant)) return 0;
  const all = [...spellings, ...joined];
  if (hasAll(all, isBegun)) return 1;
  return hasAll(all, (word) => begins(station.wordsWithCountry, word)) ? 2 : 3;
}

function hasWholeWords({ words }: Station, { spellings }: Typed): boolean {
  return spellings.some((typed) => typed.every((word) => isVersionWord(word) || words.has(word)));
}

function missingVersions({ versions }: Typed, text: string): number {
  if (versions.length === 0) return 0;
  const words = wordsOf(plainText(text));
  return versions.filter((version) => !words.includes(version)).length;
}

function numberOf({ channelNumber = Infinity }: LiveChannel): number {
  return channelNumber;
}

function comparePlaces(a: Place, b: Place): number {
  const at = a.findIndex((value, index) => value !== b[index]);
  return at < 0 ? 0 : a[at]! < b[at]! ? -1 : 1;
}
