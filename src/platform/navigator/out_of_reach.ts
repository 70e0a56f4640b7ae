/** Marks what a page covers that `onlyMarksBelow`. */
export const OUT_OF_REACH = 'data-out-of-reach';

/** Whether nobody can use the element: it is inert, or marked instead. */
export function isOutOfReach(element: Element): boolean {
  return element.closest(`[inert], [${OUT_OF_REACH}]`) !== null;
}
