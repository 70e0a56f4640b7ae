import { largestFitting } from './largest_fitting.ts';
import type { TextRuler } from './text_ruler.ts';
import { widestWordWidth } from './widest_word_width.ts';

const STEP = 4;
const MIN_WIDTH_SHARE = 0.6;

/** How much narrower a paragraph must be so that no word stands alone on its last line. */
export function avoidOrphan(text: string, width: number, ruler: TextRuler): number {
  if (ruler.widthOf(text) <= width) return 0;
  const { lineCount, hasCompanyAtEnd } = ruler.layOut(text, width);
  if (lineCount <= 1 || hasCompanyAtEnd) return 0;

  const minWidth = Math.max(MIN_WIDTH_SHARE * width, widestWordWidth([text], ruler));
  const maxSteps = Math.floor((width - minWidth) / STEP);
  // Words only ever move down as the paragraph gets narrower.
  const isStillAlone = (steps: number) => {
    const layout = ruler.layOut(text, width - steps * STEP);
    return layout.lineCount === lineCount && !layout.hasCompanyAtEnd;
  };
  const steps = (largestFitting(1, maxSteps, isStillAlone) ?? 0) + 1;
  if (steps > maxSteps) return 0;
  return ruler.layOut(text, width - steps * STEP).lineCount === lineCount ? steps * STEP : 0;
}
