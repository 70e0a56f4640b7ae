/** The `ref` of what has just appeared and must be seen, also above the keyboard of a phone. */
export function bringIntoSight(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
