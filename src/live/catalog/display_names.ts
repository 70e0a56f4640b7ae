import { UNGROUPED } from '../../sources/offer/live_channel.ts';
import { repairMojibake } from './mojibake.ts';
import { foldStyledLetters } from './styled_letters.ts';

const BRACKET_PREFIX = /^\[[^\]]+\]\s*/;
// Word ends are spelt out: for "\b" an accent ends a word, and "Fréquence" would lose its "Fr".
const QUALITY_AND_LANGUAGE_TAGS =
  /(?<![\p{L}\p{N}_])(?:FHD|UHD|HD|SD|4K|FR|VF)(?![\p{L}\p{N}_])/giu;
const LEADING_SEPARATORS = /^[\s|·:–—-]+/;
const WHITE_SPACE_RUNS = /\s{2,}/g;

const GROUP_PREFIX = /^(?:\[[^\]]+\]\s*|[A-Z]{2}\s*[|·:–—-]\s*)/;
const TV_SUFFIX = /\s*\|\s*TV$/i;
const HD_SD_SUFFIX = /\s*HD\/SD.*$/i;

/** A channel's name as shown: without the provider's prefixes, qualities and styled letters. */
export function cleanChannelName(name: string): string {
  const readable = readableName(name);
  const untagged = readable
    .replace(BRACKET_PREFIX, '')
    .replace(QUALITY_AND_LANGUAGE_TAGS, '')
    .replace(WHITE_SPACE_RUNS, ' ')
    .trim();
  return untagged.replace(LEADING_SEPARATORS, '') || untagged || readable;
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
