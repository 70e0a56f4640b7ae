import { titleReadings } from '../../titles/names/normalize_title.ts';

/** How alike equal titles are. */
export const EQUAL = 1000;
const BEGINS_ALIKE = 850;
const CONTAINED = 700;
const SHARED_WORD = 100;

/** The normalised forms that a title may be stored under: as words, and in one piece. */
export function titleVariants(title: string, otherTitles: readonly string[] = []): string[] {
  const normalized = [title, ...otherTitles].flatMap(titleReadings);
  return [
    ...new Set(normalized.flatMap((text) => [text, text.replaceAll(' ', '')]).filter(Boolean)),
  ];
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

/** The variant most like the title; the first of equals. */
export function bestTitleMatch(title: string, variants: readonly string[]): TitleMatch {
  let best: TitleMatch = { score: 0 };
  for (const variant of variants) {
    const score = titleSimilarity(title, variant);
    if (score > best.score) best = { score, variant };
  }
  return best;
}
