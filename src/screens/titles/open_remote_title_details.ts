import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { prefetchArtwork } from '../../orvy_design/artwork/prefetch_artwork.ts';
import { isRunning } from '../../platform/animation/animation.ts';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Router } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { DetailsRouteHint } from './details_route_hint.ts';
import { titleLocation } from './title_location.ts';

/** Opens the page of a title, also of one that only a source has. */
export function openRemoteTitleDetails(
  page: MountedPage,
  title: TmdbListItem,
  heroTag?: string,
): void {
  // A second press on the way there must not open it twice.
  if (!page.isTop || isRunning(page.animation)) return;
  push(page.router, title, heroTag);
}

/** The same from what lies around all pages. */
export function openTitleFromShell(providers: Reader, router: Router, title: TmdbListItem): void {
  prefetchArtwork(providers, title.backdropUrl);
  push(router, title);
}

function push(router: Router, title: TmdbListItem, heroTag?: string): void {
  const { key: id, provider, mediaType } = title;
  const location = titleLocation({ id, provider, isSeries: mediaType === 'tv' });
  goOrPushLocation(router, location, hintOf(title, heroTag));
}

function hintOf(title: TmdbListItem, heroTag?: string): DetailsRouteHint | undefined {
  const { posterUrl, backdropUrl } = title;
  const artUrl = backdropUrl ?? posterUrl;
  if (artUrl === undefined) return undefined;
  return heroTag !== undefined && posterUrl !== undefined
    ? new DetailsRouteHint(heroTag, posterUrl, artUrl)
    : new DetailsRouteHint(undefined, undefined, artUrl);
}
