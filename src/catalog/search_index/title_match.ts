import { otherSpellings } from '../../titles/names/comparable_name.ts';
import { normalizeTitle, titleReadings } from '../../titles/names/normalize_title.ts';

/** How alike equal titles are. */
export const EQUAL = 1000;
const BEGINS_ALIKE = 850;
const CONTAINED = 700;
const SHARED_WORD = 100;

const INNER_HYPHENS = /(?<=\p{L})-(?=\p{L})/gu;
/** What is short enough for a tag, and what follows it. */
const FIRST_WORD = /^\s*([A-Za-z0-9+&]{1,6}(?:-[A-Za-z0-9+]{1,4})?)(?:\s*[-–|:•]?\s+(.+))?$/;

/** The normalised forms that a title may be stored under: as words, and in one piece. */
export function titleVariants(title: string, otherTitles: readonly string[] = []): string[] {
  const normalized = [title, ...otherTitles].flatMap((name) => [
    ...titleReadings(name),
    ...titleReadings(name.replace(INNER_HYPHENS, '')),
    ...otherSpellings(name),
  ]);
  return [
    ...new Set(normalized.flatMap((text) => [text, text.replaceAll(' ', '')]).filter(Boolean)),
  ];
}

/**
 * What is left of these titles where a source's word for them was taken for a tag: of "IT: Chapter Two" and "MAX -
 * 2015" the index knows "chapter two" and "2015".
 */
export function cutVariants(titles: readonly string[], releaseYear?: number): string[] {
  return titles.flatMap((title) => {
    const [, word = '', rest = ''] = FIRST_WORD.exec(title) ?? [];
    if (rest !== '') return [normalizeTitle(rest)].filter(Boolean);
    return releaseYear && word ? [String(releaseYear)] : [];
  });
}

/** How alike two normalised titles are: 1000 when equal, 0 when nothing is. */
export function titleSimilarity(candidate: string, wanted: string): number {
  if (candidate === '' || wanted === '') return 0;
  if (candidate === wanted) return EQUAL;
  if (candidate.startsWith(wanted)) return BEGINS_ALIKE;
  if (candidate.includes(wanted)) return CONTAINED;
  const words = wanted.split(' ').filter(Boolean);
  return words.filter((word) => candidate.includes(word)).length * SHARED_WORD;
}

export interface TitleMatch {
  readonly score: number;
  readonly variant?: string;
}

/** The variant most like one of the names of a title; the first of equals. */
export function bestTitleMatch(names: readonly string[], variants: readonly string[]): TitleMatch {
  let best: TitleMatch = { score: 0 };
  for (const name of new Set(names)) {
    for (const variant of variants) {
      const score = titleSimilarity(name, variant);
      if (score > best.score) best = { score, variant };
    }
  }
  return best;
}
