import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { prefetchArtwork } from '../../orvy_design/artwork/prefetch_artwork.ts';
import { isRunning } from '../../platform/animation/animation.ts';
import { goOrPushLocation } from '../../platform/navigator/go_or_push_location.ts';
import type { MountedPage } from '../../platform/navigator/mounted_page.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { DetailsRouteHint } from './details_route_hint.ts';

/** Opens the page of a title from another page. With a hero tag its poster flies over from the card. */
export function openTitleDetails(
  providers: Reader,
  page: MountedPage,
  title: TmdbListItem,
  heroTag?: string,
): void {
  prefetchArtwork(providers, title.backdropUrl);
  openRemoteTitleDetails(page, title, heroTag);
}

export function openRemoteTitleDetails(
  page: MountedPage,
  title: TmdbListItem,
  heroTag?: string,
): void {
  // A second press on the way there must not open it twice.
  if (!page.isTop || isRunning(page.animation)) return;
  const kind = title.mediaType === 'tv' ? 'series' : 'details';
  const query = new URLSearchParams({ provider: title.provider });
  const location = `/${kind}/${encodeURIComponent(title.key)}?${query}`;
  goOrPushLocation(page.router, location, hintOf(title, heroTag));
}

function hintOf(title: TmdbListItem, heroTag?: string): DetailsRouteHint | undefined {
  const { posterUrl, backdropUrl } = title;
  const artUrl = backdropUrl ?? posterUrl;
  if (artUrl === undefined) return undefined;
  return heroTag !== undefined && posterUrl !== undefined
    ? new DetailsRouteHint(heroTag, posterUrl, artUrl)
    : new DetailsRouteHint(undefined, undefined, artUrl);
}
