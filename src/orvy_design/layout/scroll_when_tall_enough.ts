/** What a person does who no longer wants the page to move by itself. */
const INTERVENTIONS = ['wheel', 'pointerdown', 'keydown'] as const;

/**
 * Scrolls to the offset now, or as soon as the content reaches that far: a page that loads is short
 * at first. Gives up once somebody scrolls, presses or types.
 */
export function scrollWhenTallEnough(scroller: HTMLElement, offset: number, onEnd: () => void) {
  const listeners = new AbortController();
  const sizes = new ResizeObserver(() => scroll());
  const contents = new MutationObserver(() => watchSizes());

  const stop = () => {
    listeners.abort();
    sizes.disconnect();
    contents.disconnect();
  };
  const end = () => {
    stop();
    onEnd();
  };
  const scroll = () => {
    scroller.scrollTop = offset;
    if (Math.abs(scroller.scrollTop - offset) < 1) end();
  };
  const watchSizes = () => {
    for (const content of scroller.children) sizes.observe(content);
  };

  for (const event of INTERVENTIONS) {
    scroller.addEventListener(event, end, { signal: listeners.signal, passive: true });
  }
  contents.observe(scroller, { childList: true });
  watchSizes();
  scroll();
  return stop;
}
