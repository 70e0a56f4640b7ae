import { languagesInGroup } from '../../../titles/language/group_tags.ts';
import { COUNTRIES } from '../../../titles/names/country_in_brackets.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';

export interface GuideChannelNames {
  readonly channelKey: string;
  readonly displayNames: readonly string[];
}

/**
 * Of the guide channels of one name, "DAZN1.de" and "DAZN1.it", the one from where a live channel is, or else one
 * in its language. The first text that tells its country counts; where none does, the first channel has the name.
 */
export function findCountryman(
  channels: readonly GuideChannelNames[],
  name: string,
  texts: readonly string[],
): string | undefined {
  const [first] = channels;
  if (channels.length < 2) return first?.channelKey;
  const nameWords = name.split(' ');
  const countriesOf = (text: string): readonly string[] => countriesIn(text, nameWords);
  const home = texts.map(countriesOf).find(({ length }) => length > 0);
  if (!home) return first?.channelKey;
  const spoken = new Set(home.flatMap(languagesOf));
  const nearness = ({ channelKey, displayNames }: GuideChannelNames): number => {
    const countries = countriesOf([channelKey, ...displayNames].join(' '));
    if (countries.some((country) => home.includes(country))) return 2;
    return countries.flatMap(languagesOf).some((language) => spoken.has(language)) ? 1 : 0;
  };
  return channels.toSorted((a, b) => nearness(b) - nearness(a))[0]?.channelKey;
}

/** Those of "La 7" and "Italia 1" are no countries. */
function countriesIn(text: string, nameWords: readonly string[]): readonly string[] {
  return normalizeGuideName(text)
    .split(' ')
    .filter((word) => !nameWords.includes(word) && languagesOf(word).length > 0)
    .map((word) => COUNTRIES.get(word.toUpperCase()) ?? word);
}

function languagesOf(country: string): readonly string[] {
  return [...(languagesInGroup(country, '') ?? [])];
}
