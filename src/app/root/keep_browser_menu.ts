const TEXT_FIELDS = 'input, textarea, [contenteditable]';

/** Keeps the browser's own menu away, but for the fields, where people copy and paste with it. */
export function keepBrowserMenu(page: Document): () => void {
  const keep = (event: MouseEvent) => {
    if (!(event.target instanceof Element && event.target.closest(TEXT_FIELDS))) {
      event.preventDefault();
    }
  };
  page.addEventListener('contextmenu', keep);
  return () => page.removeEventListener('contextmenu', keep);
}
