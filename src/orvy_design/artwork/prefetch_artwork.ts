import { hostProvider } from '../../core/environment/host_provider.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { hasOriginalSize, imageRequestHeaders, tmdbImageUrlForWidth } from './tmdb_image_url.ts';

/** Has a picture ready before it is shown; full-size ones are too large for that. */
export function prefetchArtwork(providers: Reader, url: string | undefined): void {
  if (!url || hasOriginalSize(url)) return;
  const source = tmdbImageUrlForWidth(url);
  providers
    .read(hostProvider)
    .images.prefetch({ url: source, headers: imageRequestHeaders(source) })
    .catch(() => {}); // It loads when it is shown.
}
