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
  'lineHeight',
  'overflowWrap',
  'textTransform',
  'wordBreak',
  'wordSpacing',
] as const;

export interface TextLayout {
  readonly lineCount: number;
  /** Whether at least two words stand on the last line. */
  readonly hasCompanyAtEnd: boolean;
}

/** Lays texts out in one look. */
export interface TextRuler {
  /** The width of the widest line, when only the text's own line ends break it. */
  widthOf(text: string): number;
  layOut(text: string, width: number): TextLayout;
}

export interface TextLook {
  /** Equal for elements whose texts are laid out alike. */
  readonly key: string;
  readonly values: readonly string[];
}

export function lookOf(element: Element): TextLook {
  const style = getComputedStyle(element);
  const values = LOOK.map((name) => style[name]);
  return { key: values.join('|'), values };
}

/** The browser's own layout, in an element that nobody sees and that moves nothing else. */
export class ElementRuler implements TextRuler {
  private readonly frame = document.createElement('div');
  private readonly sheet = document.createElement('div');
  /** Only its letters change, which is far cheaper than a new node. */
  private readonly letters = document.createTextNode('');

  constructor() {
    this.frame.ariaHidden = 'true';
    this.frame.style.cssText =
      'position: fixed; inset: 0 auto auto 0; width: 0; height: 0; contain: strict; visibility: hidden';
    this.frame.append(this.sheet);
    this.sheet.append(this.letters);
  }

  /** Measures in the look. */
  use<T>(look: TextLook, measure: (ruler: TextRuler) => T): T {
    LOOK.forEach((name, index) => {
      this.sheet.style[name] = look.values[index] ?? '';
    });
    // It stays in the page: coming and going would make the whole page lay itself out again.
    if (!this.frame.isConnected) document.body.append(this.frame);
    try {
      return measure(this);
    } finally {
      this.letters.data = '';
    }
  }

  widthOf(text: string): number {
    this.put(text, 'pre-line', 'max-content');
    return this.sheet.getBoundingClientRect().width;
  }

  layOut(text: string, width: number): TextLayout {
    const shown = text.trim();
    this.put(shown, 'normal', `${width}px`);
    const lineHeight = Number.parseFloat(getComputedStyle(this.sheet).lineHeight);
    return {
      lineCount: Math.round(this.sheet.getBoundingClientRect().height / lineHeight),
      hasCompanyAtEnd: this.hasCompanyAtEnd(shown, lineHeight),
    };
  }

  private put(text: string, whiteSpace: string, width: string): void {
    this.sheet.style.whiteSpace = whiteSpace;
    this.sheet.style.width = width;
    this.letters.data = text;
  }

  private hasCompanyAtEnd(text: string, lineHeight: number): boolean {
    const beforeLastWord = /\S\s+\S+$/u.exec(text)?.index;
    if (beforeLastWord === undefined) return false;
    return this.topOf(text.length - 1) - this.topOf(beforeLastWord) < lineHeight / 2;
  }

  private topOf(index: number): number {
    const range = document.createRange();
    range.setStart(this.letters, index);
    range.setEnd(this.letters, index + 1);
    return range.getBoundingClientRect().top;
  }
}
