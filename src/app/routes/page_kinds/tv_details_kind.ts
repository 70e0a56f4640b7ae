import type { PageKind } from '../../../platform/navigator/page.ts';

export const TV_DETAILS = 'tvDetails';

/** Only title details on a TV make the page below move. */
export function isTvDetails({ name }: PageKind): boolean {
  return name === TV_DETAILS;
}
