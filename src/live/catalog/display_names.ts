import { foldStyledLetters } from '../../core/letters/styled_letters.ts';
import { type LiveChannel, UNGROUPED } from '../../sources/offer/live_channel.ts';
import { DRAWN_MARKS, isSeparatorEntry } from '../../titles/channels/separator_entry.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import { languageForTag, ornateTag } from '../../titles/language/language_tags.ts';
import { REGION_TAGS } from '../../titles/words/tags.ts';
import { repairMojibake } from './mojibake.ts';
import { LATIN_AMERICAN_TEAMS, NATIONAL_TEAMS } from './national_teams.ts';

/** "AL - JAZEERA" isn't Albanian, "LA - SEXTA" not from Latin America, nor "HR - FERNSEHEN" from Croatia. */
const NAME_LIKE_TAG = /^(?:(?:AL|EL|LA)\s*[-–—]|[BHS]R\W+FERNSEHEN|KAN\W+11\b)/;
/** "TUR - TJK TV" isn't Turkey against Tajikistan, nor "ESP - SOL MÚSICA" Spain against the Solomon Islands. */
const MAYBE_MATCH =
  /^[^\p{L}\p{N}]*([A-Z]{3})\s*[-–—/]\s*(?!(?:AND|GEO|KSA|SOL|SRI) \p{L}{5})([A-Z]{3})(?![\p{L}\p{N}]| TV\b)/u;
/** "BE" of "BE-FR: LA UNE", "EX" of "EX-YU: RTS 1", "UK" of "UK 4K: BBC ONE" */
const BEFORE_LAST_TAG = /^[^\p{L}\p{N}]*([A-Z0-9]{2,3})[-/ ]{1,2}(?=[A-Z0-9]{2})/u;
const BRACKET_PREFIX = /^\[[^\]]+\]\s*/;
// Word ends are spelt out: for "\b" an accent ends a word, and "Fréquence" would lose its "Fr".
const QUALITY_AND_LANGUAGE_TAGS =
  /(?<![\p{L}\p{N}_])(?:FULL[ -]?HD|FHD|UHD|HD|SD|4K|FR|VF)(?![\p{L}\p{N}_])/giu;
const QUALITY_TAG = /(?<![\p{L}\p{N}_])(?:FULL[ -]?HD|FHD|UHD|HD|SD|4K)(?![\p{L}\p{N}_])/iu;
/** What is left of "(FR)" and "[HD/SD]". */
const EMPTY_BRACKETS = /[([{<«【][\s/|,+-]*[)\]}>»】]/g;
const LEADING_SEPARATORS = /^[\s|·:–—-]+/;
/** The same, and "★ " before a name, but not the mark of "+Foot". */
const LEADING_ORNAMENTS = new RegExp(
  `^(?:[\\s|·:–—-]|[${DRAWN_MARKS}./]{2,}|[${DRAWN_MARKS}./]\\ufe0f?(?=\\s))+`,
);
/** What is left of "TF1 - HD" and "TF1 HD/SD", and the other half of "★ Star TV ★". */
const TRAILING_ORNAMENTS = new RegExp(`(?: [${DRAWN_MARKS}·:/\\ufe0f]+)+$`);
const WHITE_SPACE_RUNS = /\s{2,}/g;

const GROUP_PREFIX = /^(?:\[[^\]]+\]\s*|[A-Z]{2}\s*[|·:–—-]\s*)/;
const TV_SUFFIX = /\s*\|\s*TV$/i;
const HD_SD_SUFFIX = /\s*HD\/SD.*$/i;

/** A channel's name as shown: without the provider's prefixes, qualities and styled letters. */
export function cleanChannelName(name: string): string {
  const readable = readableName(name);
  // Of the heading "##### FR 4K #####" nothing would be left.
  if (isSeparatorEntry(readable)) return readable;
  const { prefix } = countryTag(readable) ?? {};
  const named = prefix ? readable.slice(prefix.length) : readable.replace(BRACKET_PREFIX, '');
  const untagged = named
    .replace(QUALITY_AND_LANGUAGE_TAGS, '')
    .replace(EMPTY_BRACKETS, '')
    .replace(WHITE_SPACE_RUNS, ' ')
    .trim();
  const bare = untagged.replace(LEADING_ORNAMENTS, '').replace(TRAILING_ORNAMENTS, '');
  return bare || untagged || readable;
}

/** The names of a list as shown: channels that only their quality or their country tells apart keep it. */
export function disambiguateChannelNames(names: readonly string[]): readonly string[] {
  return toldApart(namesWithTags(names), names.map(countryOf));
}

/** The same, and channels of one name that come from several sources are told apart by these. */
export function liveChannelDisplayNames(channels: readonly LiveChannel[]): readonly string[] {
  const names = channels.map(({ name }) => name);
  const sourceNames = channels.map(({ sourceName }) => sourceName?.trim() || undefined);
  return toldApart(toldApart(namesWithTags(names), sourceNames), names.map(countryOf));
}

/** The same by the channels' ids. */
export function displayNamesById(channels: readonly LiveChannel[]): ReadonlyMap<string, string> {
  const names = liveChannelDisplayNames(channels);
  return new Map(channels.map(({ id }, index) => [id, names[index] ?? '']));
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

/** The names of a list as shown: groups that only what is cut off tells apart keep it. */
export function disambiguateGroupNames(names: readonly string[]): readonly string[] {
  const groups = names.map(trimChannelDecorations).map((name) => ({
    shown: cleanGroupName(name),
    whole: readableName(name),
  }));
  const shared = sharedNames(
    groups.map(({ shown, whole }) => [shown.toLowerCase(), whole.toLowerCase()]),
  );
  return groups.map(({ shown, whole }) => (shared.has(shown.toLowerCase()) ? whole : shown));
}

/** Names with the qualities and the countries of which the list has several for one name. */
function namesWithTags(names: readonly string[]): readonly string[] {
  const channels = names.map((name) => ({
    shown: cleanChannelName(name),
    quality: QUALITY_TAG.exec(readableName(name))?.[0].toUpperCase(),
    country: countryOf(name),
  }));
  const ofQualities = sharedNames(channels.map(({ shown, quality }) => [shown, quality]));
  const ofCountries = sharedNames(
    channels.filter(({ country }) => country).map(({ shown, country }) => [shown, country]),
  );
  return channels.map(({ shown, quality, country }) => {
    const name = ofQualities.has(shown) && quality ? `${shown} ${quality}` : shown;
    return ofCountries.has(shown) && country ? `${name} · ${country}` : name;
  });
}

/** Names that still stand for several things, with what these differ in. */
function toldApart(
  names: readonly string[],
  differences: readonly (string | undefined)[],
): readonly string[] {
  const shared = sharedNames(names.map((name, index) => [name, differences[index]]));
  return names.map((name, index) => {
    const difference = differences[index];
    return difference && shared.has(name) ? `${name} · ${difference}` : name;
  });
}

/** Those that stand for several things, which differ in something else. */
function sharedNames(
  entries: readonly (readonly [name: string, difference: string | undefined])[],
): ReadonlySet<string> {
  const differences = new Map<string, Set<string | undefined>>();
  for (const [name, difference] of entries) {
    differences.set(name, (differences.get(name) ?? new Set()).add(difference));
  }
  return new Set([...differences].filter(([, { size }]) => size > 1).map(([name]) => name));
}

/** As the name tells it: "UK" of "┃UK┃ BBC ONE". */
function countryOf(name: string): string | undefined {
  return countryTag(readableName(name))?.tag;
}

/** The country or language that a channel's name begins with, in whatever dress: "┃UK┃ BBC ONE", "UK: BBC ONE". */
function countryTag(name: string): ReturnType<typeof ornateTag> {
  if (NAME_LIKE_TAG.test(name) || isMatch(name)) return undefined;
  const found = ornateTag(name);
  if (found) return isCountryTag(found.tag) ? found : undefined;
  const [before = '', first = ''] = BEFORE_LAST_TAG.exec(name) ?? [];
  const last = before && ornateTag(name.slice(before.length));
  if (!last) return undefined;
  const others = [first, last.tag].filter((tag) => !QUALITY_TAG.test(tag));
  return others.length > 0 && others.every(isCountryTag)
    ? { tag: others.join('-'), prefix: before + last.prefix }
    : undefined;
}

function isCountryTag(tag: string): boolean {
  const word = tag.toLowerCase();
  return languageForTag(word) !== undefined || REGION_TAGS.has(word);
}

/** "FRA - GER" is a match, but "GER - RTL" and "LAT - ARG TELEFE" are stations. */
function isMatch(name: string): boolean {
  const [, host, guest = ''] = MAYBE_MATCH.exec(name) ?? [];
  const team = guest.toLowerCase();
  return NATIONAL_TEAMS.has(team) && !(host === 'LAT' && LATIN_AMERICAN_TEAMS.has(team));
}

/** The name in plain letters, with nothing left out. */
export function readableName(name: string): string {
  return foldStyledLetters(repairMojibake(name)).trim();
}
