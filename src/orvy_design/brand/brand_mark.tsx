/*
 * Draws the brand's icon as an image at a given height, with the width worked out from the ratio.
 */
import markInColor from '../assets/brand/icon-color.svg';
import monoMark from '../assets/brand/icon-mono.svg';
import styles from './brand_artwork.module.css';
import type { BrandTone } from './brand_tone.ts';

/** Width of the mark for a height of 1. */
export const MARK_RATIO = 54 / 50;

/**
 * Only 'mono' has a picture of its own; the other tones share the coloured one. A size of 50 gives
 * a width of 54.
 */
export function BrandMark({ size, tone }: { size: number; tone: BrandTone }) {
  return (
    <img
      className={styles.artwork}
      src={tone === 'mono' ? monoMark : markInColor}
      alt="Orvy"
      style={{ height: size, width: size * MARK_RATIO }}
    />
  );
}
