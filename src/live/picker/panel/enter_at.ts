import type { FocusEvent } from 'react';

/** Leads a remote that comes from outside of a list to one of its elements, not to the nearest one. */
export function enterAt(
  { currentTarget: list, relatedTarget: last }: FocusEvent,
  entry: HTMLElement | null | undefined,
): void {
  // It may also get back what it had before something lay over it.
  if (!(last instanceof Element) || last.closest('[inert]') || list.contains(last)) return;
  if (entry !== document.activeElement) entry?.focus();
}
