/*
 * Loads a small version of a picture, draws it blurred onto a tiny canvas and shows the result as
 * a data URL. Nothing is rendered until the first load succeeds. A failed load sets hasFailed,
 * which holds further attempts back until useIsLate reports the picture, and that change runs the
 * effect again.
 */
import { useEffect, useState } from 'react';
import { imageAddress } from '../../platform/host/images.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { imageOriginProvider } from '../artwork/image_origin_provider.ts';
import { imageRequestHeaders, tmdbImageUrlForWidth } from '../artwork/tmdb_image_url.ts';
import { useIsLate } from '../artwork/use_is_late.ts';
import styles from './page_art.module.css';

/** So small that only its colours are left when it fills the screen. */
const SIZE = { width: 64, height: 36 };
const BLUR = 'blur(3px)';
const NEEDED_WIDTH = 160;

/** The colours of a picture, as a picture: a canvas in the page would be a layer that delays every frame. */
export function AmbientColors({ url }: { url: string }) {
  const [colors, setColors] = useState<string>();
  const [hasFailed, setHasFailed] = useState(false);
  const origin = useProvider(imageOriginProvider, ({ value }) => value);
  const source = tmdbImageUrlForWidth(url, NEEDED_WIDTH);
  const isLate = useIsLate(source, hasFailed);
  useEffect(() => {
    // Without an origin no address can be built yet.
    if (origin === undefined || (hasFailed && !isLate)) return undefined;
    const image = new Image();
    // Must be set before src, as it shapes the request; a canvas that has drawn a cross-origin
    // picture without CORS can't be read by toDataURL.
    image.crossOrigin = 'use-credentials';
    image.addEventListener('load', () => setColors(colorsOf(image)));
    image.addEventListener('error', () => setHasFailed(true));
    image.src = imageAddress(origin, { url: source, headers: imageRequestHeaders(source) });
    // Gives up a load that is outdated because the source changed or the component went away.
    return () => image.removeAttribute('src');
  }, [source, origin, hasFailed, isLate]);
  return colors && <img src={colors} alt="" className={styles.colors} />;
}

function colorsOf(image: HTMLImageElement): string | undefined {
  const canvas = Object.assign(document.createElement('canvas'), SIZE);
  const context = canvas.getContext('2d');
  if (!context) return undefined;
  const { width, height } = SIZE;
  // The larger factor covers the whole canvas and lets the rest hang over: 160 × 120 gives
  // max(0.4, 0.3) = 0.4, so it is drawn 64 × 48, starting at y = -6.
  const scale = Math.max(width / image.naturalWidth, height / image.naturalHeight);
  const size = [image.naturalWidth * scale, image.naturalHeight * scale] as const;
  context.filter = BLUR;
  context.drawImage(image, (width - size[0]) / 2, (height - size[1]) / 2, ...size);
  return canvas.toDataURL();
}
