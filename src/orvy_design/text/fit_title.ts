import { largestFitting } from './largest_fitting.ts';
import type { TextRuler } from './text_ruler.ts';
import { widestWordWidth } from './widest_word_width.ts';

const MAX_LINES = 2;
const SEPARATORS = String.raw`[\s\-\u2013\u2014\u00B7\u2022|/:,;.&+]`;
/** Begins only where a run of them does, so that long runs stay cheap. */
const TRAILING_SEPARATORS = new RegExp(`(?<!${SEPARATORS})${SEPARATORS}+$`, 'u');

/** What stands in place of a title that is too long. */
interface ShortenedTitle {
  readonly text: string;
  readonly maxLines: 1 | 2;
}

/** Cuts a title that needs more than two lines after a word, without the separators left there. */
export function fitTitle(
  text: string,
  width: number,
  ruler: TextRuler,
): ShortenedTitle | undefined {
  const words = [...text.matchAll(/\S+/gu)];
  if (words.length === 0 || ruler.widthOf(text) <= width) return undefined;
  // It can't be cut after a word.
  if (widestWordWidth([text], ruler) > width) return { text, maxLines: 1 };

  const fits = (shown: string) => ruler.lineCount(shown, width) <= MAX_LINES;
  if (fits(text)) return undefined;
  const upToWord = (count: number) => {
    const last = words[count - 1]!;
    const start = text.slice(0, last.index + last[0].length);
    return `${start.replace(TRAILING_SEPARATORS, '') || start}…`;
  };
  const kept = largestFitting(2, words.length, (count) => fits(upToWord(count)));
  return { text: kept ? upToWord(kept) : text, maxLines: MAX_LINES };
}
