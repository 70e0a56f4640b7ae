import { largestFitting } from './largest_fitting.ts';
import type { TextRuler } from './text_ruler.ts';
import { widestWordWidth } from './widest_word_width.ts';

const STEP = 4;
const MIN_WIDTH_SHARE = 0.6;

/** How much narrower a paragraph must be so that no word stands alone on its last line. */
export function avoidOrphan(text: string, width: number, ruler: TextRuler): number | undefined {
  if (ruler.widthOf(text) <= width || !ruler.endsAlone(text, width)) return undefined;
  const minWidth = Math.max(MIN_WIDTH_SHARE * width, widestWordWidth([text], ruler));
  const maxSteps = Math.floor((width - minWidth) / STEP);
  const lineCount = ruler.lineCount(text, width);
  const keepsLines = (steps: number) => ruler.lineCount(text, width - steps * STEP) === lineCount;
  // Words only ever move down as the paragraph gets narrower, at last onto a line more.
  const stillAlone = largestFitting(
    1,
    maxSteps,
    (steps) => keepsLines(steps) && ruler.endsAlone(text, width - steps * STEP),
  );
  const steps = (stillAlone ?? 0) + 1;
  return steps <= maxSteps && keepsLines(steps) ? steps * STEP : undefined;
}
