import { largestFitting } from './largest_fitting.ts';
import type { TextRuler } from './text_ruler.ts';

/** The start tells more than the end, which mostly names an episode or a quality. */
const START_SHARE = 0.55;
/** A shorter end tells nothing. */
const MIN_END = 6;

const letters = new Intl.Segmenter(undefined, { granularity: 'grapheme' });

/** Leaves out the middle of a text that is too wide for one line, unless too little would be left. */
export function cutMiddle(text: string, width: number, ruler: TextRuler): string | undefined {
  if (ruler.widthOf(text) <= width) return undefined;
  const all = Array.from(letters.segment(text), ({ segment }) => segment);
  const keep = (count: number) => {
    const start = Math.min(Math.max(Math.round(START_SHARE * count), 1), count - 1);
    return `${all.slice(0, start).join('')}…${all.slice(start - count).join('')}`;
  };
  const kept = largestFitting(2, all.length - 1, (count) => ruler.widthOf(keep(count)) <= width);
  if (!kept || kept - Math.round(START_SHARE * kept) < MIN_END) return undefined;
  return keep(kept);
}
