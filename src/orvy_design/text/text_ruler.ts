import { largestFitting } from './largest_fitting.ts';

/** What decides how wide a text is and where its lines break. */
const LOOK = [
  'direction',
  'fontFamily',
  'fontFeatureSettings',
  'fontSize',
  'fontStyle',
  'fontVariant',
  'fontWeight',
  'letterSpacing',
  'overflowWrap',
  'textTransform',
  'wordBreak',
  'wordSpacing',
] as const;

/** Of the ruler's own lines, in pixels: where a line breaks doesn't depend on it. */
const LINE_HEIGHT = 100;

/** Lays texts out in one look. */
export interface TextRuler {
  /** The width of the widest line, when only the text's own line ends break it. */
  widthOf(text: string): number;
  lineCount(text: string, width: number): number;
  /** How much of the text stands on so many lines; nothing when there are no more. */
  endOfLine(text: string, width: number, line: number): number | undefined;
  /** Whether one word stands alone on the last line. */
  endsAlone(text: string, width: number): boolean;
}

/** How an element draws its text; the values of `LOOK`. */
type TextLook = readonly string[];

export function lookOf(element: Element): TextLook {
  const style = getComputedStyle(element);
  return LOOK.map((name) => style[name]);
}

/** The browser's own layout, in an element that nobody sees and that moves nothing else. */
export class ElementRuler implements TextRuler {
  private readonly frame = document.createElement('div');
  private readonly sheet = document.createElement('div');
  /** Only its letters change, which is cheaper than a new node. */
  private readonly text = document.createTextNode('');

  constructor() {
    this.frame.ariaHidden = 'true';
    this.frame.style.cssText =
      'position: fixed; inset: 0 auto auto 0; width: 0; height: 0; contain: strict; visibility: hidden';
    this.sheet.style.lineHeight = `${LINE_HEIGHT}px`;
    this.frame.append(this.sheet);
    this.sheet.append(this.text);
  }

  /** Measures in the look. */
  use<T>(look: TextLook, measure: (ruler: TextRuler) => T): T {
    // It stays in the page: coming and going would make the whole page lay itself out again.
    if (!this.frame.isConnected) document.body.append(this.frame);
    LOOK.forEach((name, index) => {
      this.sheet.style[name] = look[index] ?? '';
    });
    try {
      return measure(this);
    } finally {
      this.text.data = '';
    }
  }

  widthOf(text: string): number {
    this.put(text, 'pre-line', 'max-content');
    return this.sheet.getBoundingClientRect().width;
  }

  lineCount(text: string, width: number): number {
    this.put(text, 'normal', `${width}px`);
    return Math.round(this.sheet.getBoundingClientRect().height / LINE_HEIGHT);
  }

  endOfLine(text: string, width: number, line: number): number | undefined {
    if (this.lineCount(text, width) <= line) return undefined;
    const isAbove = (end: number) => this.topOf(end - 1) < (line - 0.5) * LINE_HEIGHT;
    return largestFitting(1, text.length, isAbove);
  }

  endsAlone(text: string, width: number): boolean {
    const words = text.trimEnd();
    const beforeLastWord = /\S\s+\S+$/u.exec(words)?.index;
    if (beforeLastWord === undefined) return true;
    this.put(words, 'normal', `${width}px`);
    return this.topOf(words.length - 1) - this.topOf(beforeLastWord) > LINE_HEIGHT / 2;
  }

  private put(text: string, whiteSpace: string, width: string): void {
    this.sheet.style.whiteSpace = whiteSpace;
    this.sheet.style.width = width;
    this.text.data = text;
  }

  private topOf(index: number): number {
    const range = document.createRange();
    range.setStart(this.text, index);
    range.setEnd(this.text, index + 1);
    return range.getBoundingClientRect().top;
  }
}
