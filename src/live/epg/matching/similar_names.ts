import { isCountryTag } from './channel_home.ts';
import { PLUS, type StationName, stationKey } from './station_name.ts';

/** What many stations are called besides their name. */
const SPARE_WORDS = ['tv', 'channel', 'network', 'fernsehen'];
const SPARE_BEHIND_SEVERAL = [...SPARE_WORDS, 'live', '1', 'ultra'];
/** Two words begin too many names: "TV 2 Sport", "Sky Sports F1". */
const MIN_WORDS = 3;
const NUMBER = /\d/;
const NUMBER_OR_LETTER = /\d|^.$/u;

/** What else a station may be called: "Golf" is "Golf Channel", and "RMC Sport" "RMC Sport 1". */
export function otherNamesOf(name: StationName): readonly StationName[] {
  const { key, words, isCounted } = name;
  const hasSeveral = words.length > 1;
  const spare = hasSeveral && !isCounted ? SPARE_BEHIND_SEVERAL : SPARE_WORDS;
  return hasSeveral && spare.includes(words.at(-1)!)
    ? [{ ...name, key: stationKey(words.slice(0, -1)) }]
    : spare.map((word) => ({ ...name, key: key + word }));
}

/** A long name without its first word, or without the last ones: "U&Dave ja vu", "Nat Geo Wild en vivo". */
export function shorterNamesOf(name: StationName, mostLast = 1): readonly StationName[] {
  const { words } = name;
  if (words.length <= MIN_WORDS || isCountryTag(words[0]!) || isCountryTag(words.at(-1)!))
    return [];
  // "Canal+ Sport 2" is another one than "Sport 2".
  const isFirstSpare = !NUMBER.test(words[0]!) && words[1] !== PLUS;
  const shorter = isFirstSpare ? [words.slice(1)] : [];
  // "TV 2 Sport X" is another one than "TV 2 Sport".
  const needed = words.findLastIndex((word) => NUMBER_OR_LETTER.test(word)) + 1;
  const shortest = Math.max(MIN_WORDS, needed, words.length - mostLast);
  for (let end = words.length - 1; end >= shortest; end--) shorter.push(words.slice(0, end));
  return shorter.map((each) => ({ ...name, key: stationKey(each) }));
}
