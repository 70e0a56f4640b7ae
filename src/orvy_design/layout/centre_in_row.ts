/** Scrolls a row sideways to one of its elements. Leaves the page where it is, unlike `scrollIntoView`. */
export function centreInRow(row: HTMLElement, element: Element): void {
  const [place, { left, width }] = [row.getBoundingClientRect(), element.getBoundingClientRect()];
  row.scrollLeft += left + width / 2 - (place.left + place.width / 2);
}
