import type { FocusEvent } from 'react';
import { isOutOfReach } from '../../../platform/navigator/out_of_reach.ts';

/** Leads a remote that comes from outside of a list to one of its elements, not to the nearest one. */
export function enterAt(
  { currentTarget: list, relatedTarget: last }: FocusEvent,
  entry: HTMLElement | null | undefined,
): void {
  // It may also get back what it had before something lay over it.
  if (!(last instanceof Element) || isOutOfReach(last) || list.contains(last)) return;
  if (entry !== document.activeElement) entry?.focus();
}
