import {
  seriesDetailsProvider,
  titleDetailsProvider,
  titleLogoProvider,
} from '../../catalog/tmdb/tmdb_providers.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import { NamedTimers } from '../../core/environment/named_timers.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { prefetchArtwork } from '../../orvy_design/artwork/prefetch_artwork.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';

const REST_MS = 280;

/** One for all cards. */
const restTimersProvider = provider((ref) => new NamedTimers(ref.watch(timerProvider)));

/** Has a title's page ready when the pointer rests on its card. To be called whenever it enters or leaves one. */
export function scheduleDetailsPrefetch(
  providers: Reader,
  title: TmdbListItem,
  entered: boolean,
): void {
  const timers = providers.read(restTimersProvider);
  if (entered && title.provider === 'tmdb') {
    timers.start('rest', REST_MS, () => void prefetchTitleDetails(providers, title));
  } else timers.cancel('rest');
}

/** Answers the title's logo, if it has one. */
export async function prefetchTitleDetails(
  providers: Reader,
  { key, provider: idProvider, mediaType, backdropUrl, posterUrl }: TmdbListItem,
): Promise<string | undefined> {
  prefetchArtwork(providers, backdropUrl ?? posterUrl);
  const title = { id: key, idProvider };
  const details = mediaType === 'tv' ? seriesDetailsProvider(title) : titleDetailsProvider(title);
  // A failure would be all that the page shows.
  providers.read<Promise<unknown>>(details.future).catch(() => providers.invalidate(details));
  const logoUrl = await providers.read(titleLogoProvider(title).future).catch(() => undefined);
  prefetchArtwork(providers, logoUrl);
  return logoUrl;
}
