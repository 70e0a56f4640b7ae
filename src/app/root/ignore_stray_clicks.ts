import { isOutOfReach } from '../../platform/navigator/out_of_reach.ts';

const CONTROLS = 'button, a, [role]';

/** Whoever clicks twice means what they clicked first, not what has taken its place by then. */
export function ignoreStrayClicks(page: Document): () => void {
  let clicked: Element | null = null;
  const ignoreStray = (event: MouseEvent) => {
    const before = clicked;
    clicked = event.target instanceof Element ? event.target.closest(CONTROLS) : null;
    // A finger's second tap counts as well.
    const isSecond = event.detail > 1;
    if (isSecond && before && clicked && isGone(before) && !looksAlike(before, clicked)) {
      event.preventDefault();
      event.stopPropagation();
    }
  };
  page.addEventListener('click', ignoreStray, { capture: true });
  return () => page.removeEventListener('click', ignoreStray, { capture: true });
}

function isGone(element: Element): boolean {
  return !element.isConnected || isOutOfReach(element);
}

/** The arrows of two pages lead back twice. */
function looksAlike(one: Element, other: Element): boolean {
  return one.innerHTML === other.innerHTML;
}
