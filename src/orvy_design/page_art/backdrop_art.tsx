import type { ReactNode } from 'react';
import { ArtworkFallback } from '../artwork/artwork_fallback.tsx';
import { NetworkArtwork } from '../artwork/network_artwork.tsx';
import { AmbientColors } from './ambient_colors.tsx';

/** A picture behind a page. */
export interface BackdropArt {
  /** The picture's address, or a name for what stands in for it. */
  readonly key: string;
  readonly view: ReactNode;
  /** How much of the page shows it, from the top, in logical pixels. */
  readonly extent: number;
}

export function backdropArtFromUrl(
  url: string | undefined,
  placeholderKey: string,
  extent: number,
): BackdropArt {
  if (!url) return { key: placeholderKey, view: <ArtworkFallback />, extent };
  return { key: url, view: <NetworkArtwork url={url} fadeInMs={120} />, extent };
}

/** A picture of which only the colours matter. */
export function ambientThumbnail(url: string): ReactNode {
  return <AmbientColors url={url} />;
}
