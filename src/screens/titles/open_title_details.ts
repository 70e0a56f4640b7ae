import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { prefetchArtwork } from '../../orvy_design/artwork/prefetch_artwork.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { openAddonTitle } from './open_addon_title.ts';
import { openLocalTitle } from './open_local_title.ts';
import { openRemoteTitleDetails } from './open_remote_title_details.ts';

/**
 * Opens a title from another page: its own page, or at once the player for a film that only a source has.
 * With a hero tag its poster flies over from the card.
 */
export function openTitleDetails(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
  heroTag?: string,
): void {
  prefetchArtwork(providers, title.backdropUrl);
  if (title.provider === 'local') void openLocalTitle(providers, page, title);
  else if (title.provider === 'stremio_catalog') void openAddonTitle(providers, page, title);
  else openRemoteTitleDetails(page, title, heroTag);
}

/** The same, but a film never plays. */
export function openTitleInfo(providers: Reader, page: MountedPage, title: TmdbListItem): void {
  const isOwnFilm = title.provider === 'local' && title.mediaType === 'movie';
  if (isOwnFilm) void openLocalTitle(providers, page, title, { opensPage: true });
  else openTitleDetails(providers, page, title);
}
