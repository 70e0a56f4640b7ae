import { isCountryTag } from './channel_home.ts';
import { PLUS, type StationName, stationKey } from './station_name.ts';
import { US_NETWORKS } from './station_text.ts';

/** What many stations are called besides their name. */
const SPARE_WORDS = ['tv', 'тв', 'channel', 'network', 'fernsehen'];
const SPARE_BEHIND_SEVERAL = [...SPARE_WORDS, 'live', '1'];
/** Keys of stations of their own; but "Euronews Live" is "Euronews". */
const LIVE_STATIONS = ['mtvlive', 'canallive', 'abcnewslive'];
/** Two words begin too many names: "TV 2 Sport", "Sky Sports F1". */
const MIN_WORDS = 3;
const NUMBER = /\d/;
/** "TV Republika" is "Republika", but "TV 2" is no "2". */
const WORD_BEHIND_TV = /^tv\D../;
const NUMBER_OR_LETTER = /\d|^.$/u;

/** What else a station may be called: "Golf" is "Golf Channel", "Pink TV" "TV Pink", and "RMC Sport" "RMC Sport 1". */
export function otherNamesOf(name: StationName): readonly StationName[] {
  const bare = withoutSpareWord(name);
  const key = bare ? stationKey(bare) : name.key;
  const keys = bare ? [key] : spareWords(name).map((word) => key + word);
  const behindTv = `tv${key}`;
  const mayHaveTv = !bare || name.words.includes('tv');
  if (mayHaveTv && WORD_BEHIND_TV.test(behindTv)) keys.push(behindTv, `${key}tv`);
  return keys.map((each) => ({ ...name, key: each }));
}

function withoutSpareWord(name: StationName): readonly string[] | undefined {
  const { key, words } = name;
  const [first = '', second = ''] = words;
  // "ABC 7 New York"
  if (US_NETWORKS.includes(first) && NUMBER.test(second) && words.length > 2)
    return [first, ...words.slice(2)];
  const isSpare = spareWords(name).includes(words.at(-1)!) && !LIVE_STATIONS.includes(key);
  if (isSpare && words.length > 1) return words.slice(0, -1);
  return first === 'tv' && WORD_BEHIND_TV.test(key) ? words.slice(1) : undefined;
}

function spareWords({ words, isCounted }: StationName): readonly string[] {
  return words.length > 1 && !isCounted ? SPARE_BEHIND_SEVERAL : SPARE_WORDS;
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
