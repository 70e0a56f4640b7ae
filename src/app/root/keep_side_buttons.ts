const FIRST_SIDE_BUTTON = 3;

/** Keeps the mouse's back and forward buttons from the browser, which would leave Orvy's only page. */
export function keepSideButtons(page: Document): () => void {
  const keep = (event: MouseEvent) => {
    if (event.button >= FIRST_SIDE_BUTTON) event.preventDefault();
  };
  page.addEventListener('mouseup', keep);
  return () => page.removeEventListener('mouseup', keep);
}
