import { largestFitting } from './largest_fitting.ts';
import type { TextRuler } from './text_ruler.ts';
import { widestWordWidth } from './widest_word_width.ts';

const MAX_LINES = 2;
const SEPARATORS = String.raw`[\s\-\u2013\u2014\u00B7\u2022|/:,;.&+]`;
/** Begins only where a run of them does, so that long runs stay cheap. */
const TRAILING_SEPARATORS = new RegExp(`(?<!${SEPARATORS})${SEPARATORS}+$`, 'u');

export interface FittedTitle {
  readonly text: string;
  readonly maxLines: 1 | 2;
  readonly isShortened: boolean;
}

/** Cuts a title that needs more than two lines after a word, without the separators left there. */
export function fitTitle(text: string, width: number, ruler: TextRuler): FittedTitle {
  const whole: FittedTitle = { text, maxLines: MAX_LINES, isShortened: false };
  const words = [...text.matchAll(/\S+/gu)];
  if (words.length === 0 || ruler.widthOf(text) <= width) return whole;
  if (widestWordWidth([text], ruler) > width) return { text, maxLines: 1, isShortened: true };

  const fits = (shown: string) => ruler.layOut(shown, width).lineCount <= MAX_LINES;
  if (fits(text)) return whole;

  const upToWord = (count: number) => {
    const last = words[count - 1]!;
    const start = text.slice(0, last.index + last[0].length);
    return `${start.replace(TRAILING_SEPARATORS, '') || start}…`;
  };
  const kept = largestFitting(2, words.length, (count) => fits(upToWord(count)));
  return { ...whole, text: kept ? upToWord(kept) : text, isShortened: true };
}
