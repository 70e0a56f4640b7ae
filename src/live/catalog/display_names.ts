import { UNGROUPED } from '../../sources/offer/live_channel.ts';
import { isSeparatorEntry } from '../../titles/channels/separator_entry.ts';
import { repairMojibake } from './mojibake.ts';
import { foldStyledLetters } from './styled_letters.ts';

const BRACKET_PREFIX = /^\[[^\]]+\]\s*/;
// Word ends are spelt out: for "\b" an accent ends a word, and "Fréquence" would lose its "Fr".
const QUALITY_AND_LANGUAGE_TAGS =
  /(?<![\p{L}\p{N}_])(?:FHD|UHD|HD|SD|4K|FR|VF)(?![\p{L}\p{N}_])/giu;
const QUALITY_TAG = /(?<![\p{L}\p{N}_])(?:FHD|UHD|HD|SD|4K)(?![\p{L}\p{N}_])/iu;
const LEADING_SEPARATORS = /^[\s|·:–—-]+/;
const WHITE_SPACE_RUNS = /\s{2,}/g;

const GROUP_PREFIX = /^(?:\[[^\]]+\]\s*|[A-Z]{2}\s*[|·:–—-]\s*)/;
const TV_SUFFIX = /\s*\|\s*TV$/i;
const HD_SD_SUFFIX = /\s*HD\/SD.*$/i;

/** A channel's name as shown: without the provider's prefixes, qualities and styled letters. */
export function cleanChannelName(name: string): string {
  const readable = readableName(name);
  // Of the heading "##### FR 4K #####" nothing would be left.
  if (isSeparatorEntry(readable)) return readable;
  const untagged = readable
    .replace(BRACKET_PREFIX, '')
    .replace(QUALITY_AND_LANGUAGE_TAGS, '')
    .replace(WHITE_SPACE_RUNS, ' ')
    .trim();
  return untagged.replace(LEADING_SEPARATORS, '') || untagged || readable;
}

/** The names of a list as shown: channels that only their quality tells apart keep it. */
export function disambiguateChannelNames(names: readonly string[]): readonly string[] {
  const channels = names.map((name) => ({
    shown: cleanChannelName(name),
    quality: QUALITY_TAG.exec(readableName(name))?.[0].toUpperCase(),
  }));
  const qualities = new Map<string, Set<string | undefined>>();
  for (const { shown, quality } of channels) {
    qualities.set(shown, (qualities.get(shown) ?? new Set()).add(quality));
  }
  return channels.map(({ shown, quality }) => {
    const isAmbiguous = (qualities.get(shown)?.size ?? 0) > 1;
    return isAmbiguous && quality ? `${shown} ${quality}` : shown;
  });
}

export function cleanGroupName(name: string): string {
  const readable = readableName(name);
  if (readable === UNGROUPED) return readable;
  const cleaned = readable
    .replace(GROUP_PREFIX, '')
    .replace(TV_SUFFIX, '')
    .replace(HD_SD_SUFFIX, '')
    .replace(LEADING_SEPARATORS, '')
    .replace(WHITE_SPACE_RUNS, ' ')
    .trim();
  return cleaned || readable;
}

function readableName(name: string): string {
  return foldStyledLetters(repairMojibake(name)).trim();
}
