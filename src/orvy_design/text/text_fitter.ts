import { flushSync } from 'react-dom';
import { ElementRuler, lookOf, type TextRuler } from './text_ruler.ts';

/** Rows that scroll ask for the same texts again and again. */
const MAX_KEPT_FITS = 2000;

/** Says how a text is shown in a width; nothing when it is shown as it stands. */
export type FitRule<Fit> = (text: string, width: number, ruler: TextRuler) => Fit | undefined;

interface WatchedText {
  readonly text: string;
  readonly rule: FitRule<unknown>;
  readonly show: (fit: unknown) => void;
}

/**
 * Fits all texts of the page. Those that appear or change their width in one frame are measured
 * together, before it is painted, so that the page is laid out once more and not once for each.
 */
class TextFitter {
  private readonly watched = new Map<Element, WatchedText>();
  private readonly observer = new ResizeObserver((entries) => this.fit(entries));
  private readonly ruler = new ElementRuler();
  /** While React draws what was fitted, and perhaps more that waited. */
  private isShowing = false;
  private readonly kept = new Map<FitRule<unknown>, Map<string, unknown>>();

  constructor() {
    document.fonts.addEventListener('loadingdone', () => this.startOver());
  }

  /** Calls `show` now and whenever the width of the element changed. */
  watch<Fit>(
    element: Element,
    text: string,
    rule: FitRule<Fit>,
    show: (fit: Fit | undefined) => void,
  ): () => void {
    this.watched.set(element, { text, rule, show: show as (fit: unknown) => void });
    // Its first width would come too late for this frame, and the browser reports that as an error.
    if (this.isShowing) requestAnimationFrame(() => this.observe(element));
    else this.observe(element);
    return () => {
      this.watched.delete(element);
      this.observer.unobserve(element);
    };
  }

  private fit(entries: readonly ResizeObserverEntry[]): void {
    // The widths of a font that is still to come are unknown; its arrival starts over.
    if (document.fonts.status === 'loading') return;
    const fits = entries.flatMap(({ target, contentRect }) => {
      const watched = this.watched.get(target);
      // An element without a width isn't shown.
      if (!watched || contentRect.width === 0) return [];
      return [{ show: watched.show, fit: this.fitOf(target, watched, contentRect.width) }];
    });
    this.isShowing = true;
    try {
      flushSync(() => {
        for (const { show, fit } of fits) show(fit);
      });
    } finally {
      this.isShowing = false;
    }
  }

  private observe(element: Element): void {
    if (this.watched.has(element)) this.observer.observe(element);
  }

  private fitOf(element: Element, { text, rule }: WatchedText, width: number): unknown {
    const look = lookOf(element);
    const key = `${width}|${look.join('|')}|${text}`;
    const kept = this.kept.get(rule) ?? new Map<string, unknown>();
    this.kept.set(rule, kept);
    if (!kept.has(key)) {
      if (kept.size >= MAX_KEPT_FITS) kept.clear();
      kept.set(
        key,
        this.ruler.use(look, (ruler) => rule(text, width, ruler)),
      );
    }
    return kept.get(key);
  }

  private startOver(): void {
    this.kept.clear();
    for (const element of this.watched.keys()) {
      this.observer.unobserve(element);
      this.observer.observe(element);
    }
  }
}

let fitter: TextFitter | undefined;

export function textFitter(): TextFitter {
  fitter ??= new TextFitter();
  return fitter;
}
