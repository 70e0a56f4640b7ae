/** How a scrollable stands along its axis, in logical pixels; the smallest position is 0. */
export interface ScrollState {
  readonly position: number;
  readonly max: number;
  /** Length of the part that is seen. */
  readonly viewport: number;
}

/** Where an element begins within the viewport, and how long it is. */
export interface Extent {
  readonly start: number;
  readonly length: number;
}

const ROW_MARGIN = 24;
const PAGE_MARGIN = 16;
/** Shares of the viewport's height between which an element is comfortable to look at. */
const BAND = { top: 0.18, center: 0.45, bottom: 0.75 };

/** Where a row scrolls to so that a card is well in view; none when it should stay. */
export function rowScrollTarget(scroll: ScrollState, card: Extent): number | undefined {
  const { viewport } = scroll;
  const end = card.start + card.length;
  if (card.start >= ROW_MARGIN && end <= viewport - ROW_MARGIN) return undefined;
  if (card.length > viewport - 2 * ROW_MARGIN) {
    return moveBy(scroll, card.start + card.length / 2 - viewport / 2, 0.5);
  }
  // Twice the margin, so that the next card shows a part of itself.
  const delta =
    end > viewport - ROW_MARGIN ? end - (viewport - 2 * ROW_MARGIN) : card.start - 2 * ROW_MARGIN;
  return moveBy(scroll, delta, 0.5);
}

/** Where a page scrolls to so that an element lies in the comfortable band. */
export function pageScrollTarget(scroll: ScrollState, element: Extent): number | undefined {
  const { viewport } = scroll;
  const { start, length } = element;
  const top = Math.max(BAND.top * viewport, PAGE_MARGIN);
  if (start >= top && start + length <= BAND.bottom * viewport) return undefined;
  const center = Math.max(BAND.center * viewport, length / 2 + PAGE_MARGIN);
  const delta = start + length / 2 - center;
  return Math.abs(delta) < 4 ? undefined : moveBy(scroll, delta, 1);
}

/** Like `pageScrollTarget`, but shows the very top as long as the element is seen there too. */
export function anchoredScrollTarget(scroll: ScrollState, element: Extent): number | undefined {
  const offset = element.start + scroll.position;
  if (offset < 0 || offset >= scroll.viewport) return pageScrollTarget(scroll, element);
  const target = Math.max(0, offset + element.length - (scroll.viewport - PAGE_MARGIN));
  return moveBy(scroll, target - scroll.position, 1);
}

function moveBy(scroll: ScrollState, delta: number, least: number): number | undefined {
  const target = Math.min(Math.max(scroll.position + delta, 0), scroll.max);
  return Math.abs(target - scroll.position) < least ? undefined : target;
}
