import { foldTitle } from '../../core/letters/title_accents.ts';
import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { stripKnownTags } from '../../titles/names/title_tags.ts';
import { readableName } from './display_names.ts';
import { liveQueryWords } from './live_search_query.ts';

/** They tell the versions of a channel apart. */
const VERSION_WORDS = /\b(?:4k|[fu]?hd|sd|lq|hevc|h ?26[45]|raw|vip|backup|\d{3,4}p)\b/g;
const WHITE_SPACE = /\s+/g;

/** Whatever differs first decides. */
type Place = readonly (number | string)[];

/**
 * Channels that are called like the text come before those of such a country or group, and "France 3" before "France
 * 3 Alsace". The versions of a channel stay together, as their source orders them; headings come last.
 */
export function rankFoundChannels(
  text: string,
  channels: readonly LiveChannel[],
): readonly LiveChannel[] {
  const words = liveQueryWords(foldTitle(text));
  const firstNumbers = new Map<string, number>();
  for (const channel of channels) {
    const station = stationOf(channel.name);
    const first = firstNumbers.get(station) ?? Infinity;
    firstNumbers.set(station, Math.min(first, numberOf(channel)));
  }
  const placeOf = (channel: LiveChannel): Place => {
    const station = stationOf(channel.name);
    const written = readableName(channel.name);
    const name = stripKnownTags(written);
    return [
      isHeading(channel) ? 1 : 0,
      isCalled(name, words) ? 0 : isCalled(written, words) ? 1 : 2,
      liveQueryWords(stationOf(name)).join('').length,
      firstNumbers.get(station) ?? Infinity,
      station,
      numberOf(channel),
      channel.name,
    ];
  };
  return channels
    .map((channel) => ({ channel, place: placeOf(channel) }))
    .toSorted((a, b) => comparePlaces(a.place, b.place))
    .map(({ channel }) => channel);
}

/** What all versions of a channel are called. */
function stationOf(name: string): string {
  return foldTitle(readableName(name)).replace(VERSION_WORDS, ' ').replace(WHITE_SPACE, ' ').trim();
}

function numberOf({ channelNumber = Infinity }: LiveChannel): number {
  return channelNumber;
}

/** Whether a name has these words, or all of them in one: "Sport1" is also "sport 1". */
function isCalled(name: string, words: readonly string[]): boolean {
  const text = ` ${liveQueryWords(foldTitle(name)).join(' ')}`;
  return [words, [words.join('')]].some((each) => each.every((word) => text.includes(` ${word}`)));
}

function comparePlaces(a: Place, b: Place): number {
  const at = a.findIndex((value, index) => value !== b[index]);
  return at < 0 ? 0 : a[at]! < b[at]! ? -1 : 1;
}
