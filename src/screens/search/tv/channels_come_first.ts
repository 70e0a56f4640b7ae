import type {
  ScoredSearchItem,
  SourceAvailability,
} from '../../../catalog/search/source_availability.ts';
import { cleanChannelName } from '../../../live/catalog/display_names.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { comparableName, looseName } from '../../../titles/names/comparable_name.ts';
import { normalizeTitle } from '../../../titles/names/normalize_title.ts';

/** "Histoire TV" is mostly called "Histoire". */
const TV_AT_END = /(?<=.) tv$/;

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

/** Without its country and what tells its versions apart. */
function stationName(name: string): string {
  return comparableName(normalizeTitle(cleanChannelName(name)).replace(TV_AT_END, ''));
}
