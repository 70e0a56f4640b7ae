const TEXT_FIELDS = 'input, textarea, [contenteditable]';

/** Hides the browser's own menu, but for the fields, where people copy and paste with it. */
export function hideBrowserMenu(page: Document): () => void {
  const hide = (event: MouseEvent) => {
    if (!(event.target instanceof Element && event.target.closest(TEXT_FIELDS))) {
      event.preventDefault();
    }
  };
  page.addEventListener('contextmenu', hide);
  return () => page.removeEventListener('contextmenu', hide);
}
