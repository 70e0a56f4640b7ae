import {
  comparableName,
  looseName,
  nameBeforeSubtitle,
} from '../../titles/names/comparable_name.ts';
import { countryIn } from '../../titles/names/country_in_brackets.ts';
import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { isSeenIn, parseReleaseYear } from '../../titles/names/release_year.ts';
import {
  type DoubtfulWord,
  readingsOf,
  type TitleReading,
} from '../../titles/names/title_readings.ts';
import { stripBracketTags } from '../../titles/names/title_tags.ts';
import type { WantedFilm } from './match_by_title.ts';
import type { Habit } from './source_habits.ts';

const YEAR_WEIGHT = 150;
/** What may stand between two names: "Diuna / Dune", "Diuna - Dune". */
const BETWEEN_NAMES = /\s*[/\\|┃•·~]\s*|\s[-–—:=]\s|\saka\s/gi;
/** "Diuna (Dune)" */
const IN_BRACKETS = /[([{]([^)\]}]*)[)\]}]/g;

export interface Fit {
  /** The wanted name that the entry has. */
  readonly name: string;
  /** Whether nothing speaks for another title of that name. */
  readonly isSure: boolean;
  /** Whether an unknown word beside the name may belong to it, "VIX - Jaws", and less so with the right year. */
  readonly doubt: 'none' | 'little' | 'much';
  /** When the entry came out; none where its year is a part of the name. */
  readonly year?: number;
}

/** All names of a wanted title, to tell which entries of the sources have one of them. */
export class WantedNames {
  /** By the name, the countries that tell titles of that name apart. */
  private readonly countries = new Map<string, Set<string | undefined>>();
  /** By the name as it is compared with or without its article, that name in words. */
  private readonly words = new Map<string, string>();
  private readonly yearInTitle: number | undefined;
  private readonly releaseYear: number | undefined;

  constructor(
    { title, alternativeTitles, releaseYear }: WantedFilm,
    private readonly isSeries = false,
  ) {
    this.yearInTitle = parseReleaseYear(title);
    this.releaseYear = releaseYear;
    for (const name of [title, ...alternativeTitles]) {
      const country = countryIn(name);
      this.add(stripBracketTags(name), country);
      if (country) this.add(name, undefined);
    }
  }

  private add(name: string, country: string | undefined): void {
    const comparable = comparableName(name);
    if (comparable === '') return;
    const known = this.countries.get(comparable) ?? new Set();
    this.countries.set(comparable, known.add(country));
    for (const form of [comparable, looseName(name), looseName(nameBeforeSubtitle(name) ?? name)]) {
      if (!this.words.has(form)) this.words.set(form, normalizeTitle(name));
    }
  }

  /** How an entry is called like the title, at its best; none when no name fits. */
  fitOf(
    written: string,
    releaseYear?: number,
    habitOf: (word: DoubtfulWord) => Habit = () => 'none',
  ): Fit | undefined {
    const fit = this.fitOfOne(written, releaseYear, habitOf);
    if (fit?.isSure && fit.doubt === 'none') return fit;
    const ofTwo = this.fitOfTwo(written, releaseYear, habitOf);
    return ofTwo?.isSure ? ofTwo : (fit ?? ofTwo);
  }

  private fitOfOne(
    written: string,
    releaseYear: number | undefined,
    habitOf: (word: DoubtfulWord) => Habit,
  ): Fit | undefined {
    let best: Fit | undefined;
    for (const reading of readingsOf(written, this.isSeries)) {
      const name = this.words.get(reading.name) ?? this.words.get(reading.looseName);
      if (name === undefined) continue;
      const year = reading.year ?? (reading.hasYearInName ? undefined : releaseYear);
      // All are asked for, so that they can be found out together.
      const habits = new Set(reading.doubtful.map(habitOf));
      const isItsYear = year !== undefined && [this.releaseYear, this.yearInTitle].includes(year);
      const isTagged = !habits.has('none') && (isItsYear || !habits.has('some'));
      const isSure = this.isSure(reading, year) && isTagged;
      const isPlain = [...habits].every((habit) => habit === 'known');
      const doubt = isPlain ? 'none' : isItsYear && !habits.has('some') ? 'little' : 'much';
      const fit = { name, isSure, doubt, year } as const;
      if (isSure && isPlain) return fit;
      if (!best || (isSure && !best.isSure)) best = fit;
    }
    return best;
  }

  /** Lists in many languages write "Diuna / Dune (2021)": each half is a name of the title. */
  private fitOfTwo(
    ...[written, releaseYear, habitOf]: Parameters<typeof this.fitOfOne>
  ): Fit | undefined {
    const fits = halvesOf(written).flatMap(([first, second]): Fit[] => {
      // To read a title takes long, and few have two names.
      if (!this.isIn(first) || !this.isIn(second)) return [];
      const fit = this.fitOfOne(first, releaseYear, habitOf);
      const other = fit && this.fitOfOne(second, fit.year ?? releaseYear, habitOf);
      if (!other) return [];
      const doubts = [fit.doubt, other.doubt];
      const doubt = (['much', 'little'] as const).find((one) => doubts.includes(one)) ?? 'none';
      return [{ ...other, isSure: fit.isSure && other.isSure, doubt }];
    });
    // "Cast Away - Verschollen | Cast Away" has them on each side of the bar.
    return fits.find(({ isSure }) => isSure) ?? fits[0];
  }

  /** Beside other words "Seven" is a number. */
  private isIn(text: string): boolean {
    const [words, comparable] = [normalizeTitle(text), comparableName(text)];
    return [...this.words].some(
      ([form, name]) => words.includes(name) || comparable.includes(form),
    );
  }

  private isSure({ name, country, needsYear }: TitleReading, year: number | undefined): boolean {
    const isSameYear = year !== undefined && this.yearScore(year) >= 0 && this.knowsYear;
    const countries = this.countries.get(name);
    // "Godfather (1972)" lacks its article, but "Heat" is another film than "The Heat".
    if (!countries || needsYear) return isSameYear;
    if (this.yearScore(year) < 0) return false;
    return country === undefined || isSameYear || countries.has(country);
  }

  private get knowsYear(): boolean {
    return this.yearInTitle !== undefined || this.releaseYear !== undefined;
  }

  /** What the year of an entry speaks for its being the title. */
  yearScore(year: number | undefined): number {
    if (year === undefined) return 0;
    if (year === this.yearInTitle) return YEAR_WEIGHT;
    if (this.releaseYear !== undefined && isSeenIn(year, this.releaseYear)) return 0;
    return this.knowsYear ? -YEAR_WEIGHT : 0;
  }
}

function halvesOf(written: string): (readonly [string, string])[] {
  const between = [...written.matchAll(BETWEEN_NAMES)].map(
    ({ 0: { length }, index }) => [written.slice(0, index), written.slice(index + length)] as const,
  );
  const inBrackets = [...written.matchAll(IN_BRACKETS)].map(
    ({ 0: group, 1: inner = '' }) => [written.replace(group, ' '), inner] as const,
  );
  return [...between, ...inBrackets];
}
