import type { ScoredSearchItem } from '../../catalog/search/source_availability.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { openLocalTitle } from './open_local_title.ts';
import { openTitleDetails } from './open_title_details.ts';

/** Opens what a search found; a film that only a source has plays at once. */
export function openSearchResult(
  providers: Reader,
  page: MountedPage,
  { item, pickedEntry: entry }: ScoredSearchItem,
): void {
  if (item.provider !== 'local') openTitleDetails(providers, page, item);
  else void openLocalTitle(providers, page, item, { entry, origin: 'search_local' });
}
