import type { FocusEvent } from 'react';
import { isOutOfReach } from '../../platform/navigator/out_of_reach.ts';

/**
 * Whether the focus has come from elsewhere on the page, as with a key. Where it is given back, by a menu or
 * with the whole window, people may have scrolled on.
 */
export function hasMovedHere({ relatedTarget }: FocusEvent): boolean {
  return relatedTarget !== null && !isOutOfReach(relatedTarget);
}
