/** At once, and nothing around the box: that may be on its way in. */
export function scrollToMiddle(box: HTMLElement | null, row: Element | null | undefined): void {
  if (!box || !row) return;
  const { top, height } = row.getBoundingClientRect();
  box.scrollTop += top + height / 2 - box.getBoundingClientRect().top - box.clientHeight / 2;
}
