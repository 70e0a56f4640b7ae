import type {
  ScoredSearchItem,
  SourceAvailability,
} from '../../../catalog/search/source_availability.ts';
import { cleanChannelName } from '../../../live/catalog/display_names.ts';
import {
  plainName,
  plainText,
  stationWords,
  wordsOf,
} from '../../../live/catalog/plain_channel_name.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { looseName } from '../../../titles/names/comparable_name.ts';

/** "Histoire TV" is mostly called "Histoire", but "n-tv" isn't "n". */
const TV_AT_END = /(?<=..)tv$/;

/** Whether a text means a channel rather than a film: it's all that a station is called, and no title is called so. */
export function channelsComeFirst(
  typed: string,
  channels: readonly LiveChannel[],
  { movies, series, areGuesses = false }: SourceAvailability,
): boolean {
  // Channels have all the words, and these titles only some.
  if (areGuesses) return true;
  const station = stationName(typed);
  const title = looseName(typed);
  const isCalledSo = ({ item }: ScoredSearchItem): boolean =>
    [item.title, item.originalTitle].some((name) => name && looseName(name) === title);
  return (
    channels.some(({ name }) => stationName(name) === station) &&
    ![...movies, ...series].some(isCalledSo)
  );
}

/** Without its country and what tells its versions apart, as the search compares it: "BBC ONE" is "bbc 1". */
function stationName(name: string): string {
  const words = stationWords(wordsOf(plainText(cleanChannelName(name))));
  return plainName(words).replace(TV_AT_END, '');
}
