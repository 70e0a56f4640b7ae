import type { ListedTitle } from './name_table.ts';

type Kind = ListedTitle['kind'];

/** A title with its names; the film database has it once for viewers of each language. */
export class TranslatedTitle {
  constructor(
    readonly kind: Kind,
    readonly year: string,
    private readonly originalName: string,
    private readonly byLanguage: ReadonlyMap<string, ListedTitle>,
  ) {}

  /** The original one where it has no other. */
  nameIn(language: string): string {
    return this.byLanguage.get(language)?.name ?? this.originalName;
  }

  for(language: string): ListedTitle {
    return this.byLanguage.get(language)!;
  }

  get numbers(): readonly number[] {
    return [...this.byLanguage.values()].map(({ number }) => number);
  }
}

/** What the film database knows in a measurement. */
export class TitleList {
  readonly titles: ListedTitle[] = [];

  add(name: string, year = '', names: readonly string[] = [], kind: Kind = 'film'): ListedTitle {
    const otherNames = [...new Set(names)].filter((other) => other !== name);
    const title = { number: this.titles.length, kind, name, year: Number(year), otherNames };
    this.titles.push(title);
    return title;
  }

  /** Reads "original name | year | names in the other languages"; what has none keeps the original one. */
  addTranslated(line: string, languages: readonly string[], kind?: Kind): TranslatedTitle {
    const [original = '', year = '', ...translations] = line.split(' | ');
    const names = languages.map((_, place) => [original, ...translations][place] ?? original);
    const titles = names.map((name) => this.add(name, year, names, kind));
    const byLanguage = new Map(languages.map((language, place) => [language, titles[place]!]));
    return new TranslatedTitle(kind ?? 'film', year, original, byLanguage);
  }
}
