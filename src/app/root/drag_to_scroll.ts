/** A click may shake the mouse a little. */
const SLOP_PX = 6;

/** What keeps the mouse for itself: fields, text to be marked, and what can be carried elsewhere. */
const OWN_DRAGS = 'input, textarea, select, [contenteditable], [draggable="true"]';

type Axis = 'x' | 'y';

interface Drag {
  readonly from: Element;
  x: number;
  y: number;
  /** Known once the mouse has moved. */
  pull?: { readonly scroller: HTMLElement; readonly axis: Axis };
}

/** Lets the mouse pull what scrolls, as a finger does, until the answered function is called. */
export function dragToScroll(page: Document): () => void {
  const listeners = new AbortController();
  const { signal } = listeners;
  let drag: Drag | undefined;

  page.addEventListener(
    'pointerdown',
    (event) => {
      drag = beginsDrag(event)
        ? { from: event.target as Element, x: event.clientX, y: event.clientY }
        : undefined;
    },
    { signal },
  );
  page.addEventListener(
    'pointermove',
    ({ buttons, clientX, clientY, pointerId }) => {
      if (!drag || buttons !== 1) return;
      const [left, top] = [drag.x - clientX, drag.y - clientY];
      if (!drag.pull) {
        if (Math.hypot(left, top) < SLOP_PX) return;
        const axis = Math.abs(left) > Math.abs(top) ? 'x' : 'y';
        const scroller = findScroller(drag.from, axis);
        if (!scroller) {
          drag = undefined;
          return;
        }
        drag.pull = { scroller, axis };
        // What was pressed hears that the pointer left, and gets no click.
        scroller.setPointerCapture(pointerId);
        // What snaps would jump back at every step.
        scroller.style.scrollSnapType = 'none';
      }
      const { scroller, axis } = drag.pull;
      scroller.scrollBy({ ...(axis === 'x' ? { left } : { top }), behavior: 'instant' });
      drag.x = clientX;
      drag.y = clientY;
    },
    { signal },
  );
  const letGo = () => {
    if (drag?.pull) {
      const { scroller } = drag.pull;
      scroller.style.scrollSnapType = '';
      // By itself it snaps only if a frame has seen it without.
      scroller.scrollTo({ left: scroller.scrollLeft, top: scroller.scrollTop });
    }
    drag = undefined;
  };
  page.addEventListener('pointerup', letGo, { signal });
  page.addEventListener('pointercancel', letGo, { signal });
  page.addEventListener('dragstart', (event) => drag && event.preventDefault(), { signal });
  return () => listeners.abort();
}

function beginsDrag({ pointerType, button, target, defaultPrevented }: PointerEvent): boolean {
  return (
    pointerType === 'mouse' &&
    button === 0 &&
    !defaultPrevented &&
    target instanceof Element &&
    !target.closest(OWN_DRAGS) &&
    getComputedStyle(target).userSelect !== 'text'
  );
}

/** The nearest one along this axis, unless something on the way takes such moves itself. */
function findScroller(from: Element, axis: Axis): HTMLElement | undefined {
  for (let element: Element | null = from; element; element = element.parentElement) {
    const { touchAction, overflowX, overflowY } = getComputedStyle(element);
    if (touchAction === 'none' || touchAction === (axis === 'x' ? 'pan-y' : 'pan-x')) break;
    const room =
      axis === 'x'
        ? element.scrollWidth - element.clientWidth
        : element.scrollHeight - element.clientHeight;
    const isScroller = room > 0 && /auto|scroll/.test(axis === 'x' ? overflowX : overflowY);
    if (isScroller && element instanceof HTMLElement) return element;
  }
  return undefined;
}
