/**
 * Marks a page that another one covers. It isn't `inert`, since the browser would style and paint each of its
 * elements anew for that, while people wait for the other page.
 */
export const COVERED = 'data-covered';

/** Whether nobody can use the element: its page is covered, or it is inert. */
export function isOutOfReach(element: Element): boolean {
  return element.closest(`[inert], [${COVERED}]`) !== null;
}
