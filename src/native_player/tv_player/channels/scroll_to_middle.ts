/** At once, and nothing around the box: that may be on its way in. */
export function scrollToMiddle(box: HTMLElement | null, row: Element | null | undefined): void {
  if (!box || !row) return;
  const way = row.getBoundingClientRect().top - box.getBoundingClientRect().top;
  box.scrollTop += way - box.clientHeight / 2;
}
