import { languagesInGroup } from '../../../titles/language/group_tags.ts';
import { GROUP_WORDS } from '../../../titles/words/language_words.ts';
import { languageWords } from '../../../titles/words/word_tables.ts';
import { normalizeGuideName } from './normalize_guide_name.ts';

export interface GuideChannelNames {
  readonly channelKey: string;
  readonly displayNames: readonly string[];
}

/** What tells countries of one language apart, by the ends of guide ids. */
const COUNTRIES = languageWords({
  at: 'aut austria osterreich autriche',
  be: 'bel belgium belgique belgie belgien',
  ch: 'sui che switzerland schweiz suisse svizzera',
  de: 'ger deu germany deutschland allemagne alemania germania',
  fr: 'fra france francia frankreich',
  it: 'ita italy italia italie italien',
  es: 'esp spa spain espana espagne spanien spagna',
  ar: 'arg argentina',
  cl: 'chl chile',
  co: 'col colombia',
  mx: 'mex mexico',
  pt: 'por prt portugal',
  br: 'bra brazil brasil bresil',
  uk: 'gb gbr eng england kingdom',
  us: 'usa states',
  ie: 'irl ireland',
  au: 'aus australia',
  ca: 'can canada',
});

interface Home {
  readonly countries: readonly string[];
  readonly languages: readonly string[];
}

const COUNTRYMAN = 3;
const SPEAKS_ALIKE = 2;
const UNKNOWN = 1;
const FOREIGN = 0;

/** The channels of a guide that are called alike, in its order: each country may have one. */
export class Namesakes {
  private readonly channels: GuideChannelNames[];
  private homes?: readonly Home[];

  constructor(
    private readonly name: string,
    readonly first: GuideChannelNames,
  ) {
    this.channels = [first];
  }

  /** All of them before any is looked for. */
  add(channel: GuideChannelNames): void {
    // It may also be called "TF1" and "TF1 HD".
    if (this.channels.at(-1) !== channel) this.channels.push(channel);
  }

  /**
   * Which may be a live channel, the likeliest first: those from where it is, or else in its language, before those that
   * don't tell. Of its texts the first that tells a country counts; where none does, the first channel has the name.
   */
  findFor(texts: readonly string[]): readonly string[] {
    const home = this.channels.length > 1 ? this.firstHome(texts) : undefined;
    if (!home) return [this.first.channelKey];
    this.homes ??= this.channels.map(({ channelKey, displayNames }) =>
      this.homeIn([channelKey, ...displayNames].join(' ')),
    );
    const nearness = this.homes.map((other) => nearnessOf(home, other));
    const nearest = Math.max(...nearness);
    if (nearest === FOREIGN) return [this.first.channelKey];
    return [...new Set([nearest, UNKNOWN])].flatMap((wanted) =>
      this.channels.filter((_, at) => nearness[at] === wanted).map(({ channelKey }) => channelKey),
    );
  }

  private firstHome(texts: readonly string[]): Home | undefined {
    for (const text of texts) {
      const home = this.homeIn(text);
      if (home.countries.length > 0) return home;
    }
    return undefined;
  }

  /** The words of "La 7" and "Italia 1" tell no country. */
  private homeIn(text: string): Home {
    const nameWords = this.name.split(' ');
    const words = normalizeGuideName(text)
      .split(' ')
      .filter((word) => COUNTRIES.has(word) || languagesOf(word).length > 0)
      .filter((word) => !nameWords.includes(word));
    return {
      countries: words.flatMap((word) => [...(COUNTRIES.get(word) ?? [word])]),
      languages: words.flatMap(languagesOf),
    };
  }
}

function nearnessOf(home: Home, other: Home): number {
  if (other.countries.length === 0) return UNKNOWN;
  if (other.countries.some((country) => home.countries.includes(country))) return COUNTRYMAN;
  return other.languages.some((language) => home.languages.includes(language))
    ? SPEAKS_ALIKE
    : FOREIGN;
}

function languagesOf(word: string): readonly string[] {
  return [...(languagesInGroup(word, '') ?? GROUP_WORDS.get(word) ?? [])];
}
