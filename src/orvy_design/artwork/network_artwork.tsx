import { useLayoutEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { imageAddress } from '../../platform/host/images.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import styles from './artwork.module.css';
import { ArtworkFallback } from './artwork_fallback.tsx';
import { imageOriginProvider } from './image_origin_provider.ts';
import { hasOriginalSize, imageRequestHeaders, tmdbImageUrlForWidth } from './tmdb_image_url.ts';
import { useIsLate } from './use_is_late.ts';

interface NetworkArtworkProps {
  readonly url: string;
  readonly fit?: 'contain' | 'cover' | 'fill';
  /** The part that is kept in sight, from (-1, -1), top left, to (1, 1). */
  readonly alignment?: readonly [x: number, y: number];
  readonly fadeInMs?: number;
  /** How much larger than its box it is drawn at times. */
  readonly sizeFactor?: number;
  /** Shown while the picture loads. */
  readonly placeholder?: ReactNode;
  /** Shown when it can't be loaded; `ArtworkFallback` when left out. */
  readonly errorView?: ReactNode;
  /** The width to load it for, in logical pixels; that of its box when left out. */
  readonly targetWidth?: number;
  readonly className?: string;
}

/** A picture from the network, which fills its box. */
export function NetworkArtwork(props: NetworkArtworkProps) {
  const { url, alignment, className = '' } = props;
  const origin = useProvider(imageOriginProvider, ({ value }) => value);
  const [box, targetWidth] = useTargetWidth(props);
  const source = targetWidth === undefined ? undefined : tmdbImageUrlForWidth(url, targetWidth);
  return (
    <div ref={box} className={`${styles.artwork} ${className}`}>
      {origin && source ? (
        <Picture
          {...props}
          key={source}
          url={source}
          origin={origin}
          position={alignment && positionOf(alignment)}
        />
      ) : (
        props.placeholder
      )}
    </div>
  );
}

/** The point of a box that an alignment names, for `object-position` and `transform-origin`. */
export function positionOf([x, y]: readonly [x: number, y: number]): string {
  return `${(x + 1) * 50}% ${(y + 1) * 50}%`;
}

/** In physical pixels; nothing until the box is laid out, and 0 when its size doesn't matter. */
function useTargetWidth(props: NetworkArtworkProps) {
  const { url, sizeFactor = 1, targetWidth } = props;
  const box = useRef<HTMLDivElement>(null);
  const [side, setSide] = useState<number>();
  const isMeasured = targetWidth === undefined && hasOriginalSize(url);
  useLayoutEffect(() => {
    if (!isMeasured) return;
    const { offsetWidth, offsetHeight } = box.current!;
    setSide(Math.max(offsetWidth, offsetHeight));
  }, [isMeasured]);
  const width = isMeasured ? side : (targetWidth ?? 0);
  return [box, width === undefined ? undefined : width * sizeFactor * devicePixelRatio] as const;
}

interface PictureProps extends NetworkArtworkProps {
  readonly origin: string;
  readonly position: string | undefined;
}

/** The browser decodes a picture at the size it is drawn at, and forgets those out of sight. */
function Picture({ url, origin, position, fit = 'cover', ...props }: PictureProps) {
  const { fadeInMs = 0, placeholder, errorView = <ArtworkFallback /> } = props;
  const [state, setState] = useState<'loading' | 'shown' | 'failed'>('loading');
  const image = useRef<HTMLImageElement>(null);
  useLayoutEffect(() => {
    // What the browser still has is there at once, without a fade.
    if (image.current?.complete && image.current.naturalWidth > 0) setState('shown');
  }, []);
  const isLate = useIsLate(url, state === 'failed');

  return (
    <>
      {state === 'loading' && placeholder}
      {state === 'failed' && errorView}
      {(state !== 'failed' || isLate) && (
        <img
          ref={image}
          className={styles.image}
          data-shown={state === 'shown'}
          style={
            {
              objectFit: fit,
              objectPosition: position,
              '--fade': `${fadeInMs}ms`,
            } as CSSProperties
          }
          alt=""
          crossOrigin="use-credentials"
          decoding="async"
          draggable={false}
          loading="lazy"
          src={imageAddress(origin, { url, headers: imageRequestHeaders(url) })}
          onLoad={() => setState('shown')}
          onError={() => setState('failed')}
        />
      )}
    </>
  );
}
