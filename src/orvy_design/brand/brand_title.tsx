/*
 * Draws the brand's title as an image, picking the file by tone and working out the width from the
 * height.
 */
import colorAndWhiteTitle from '../assets/brand/title-color-white.svg';
import titleInColor from '../assets/brand/title-color.svg';
import faintTitle from '../assets/brand/title-white-low.svg';
import styles from './brand_artwork.module.css';
import type { BrandTone } from './brand_tone.ts';

/** Width of the title for a height of 1. */
export const TITLE_RATIO = 243 / 119;

/**
 * Typed as a full record, so a new tone doesn't compile until it has a picture here. Several tones
 * may share one file.
 */
const artwork: Record<BrandTone, string> = {
  color: colorAndWhiteTitle,
  mono: colorAndWhiteTitle,
  light: colorAndWhiteTitle,
  dark: titleInColor,
  low: faintTitle,
};

/**
 * A height of 119 gives a width of 243; one of 18 gives about 36.8.
 */
export function BrandTitle({ height, tone }: { height: number; tone: BrandTone }) {
  return (
    <img
      className={styles.artwork}
      src={artwork[tone]}
      alt="Orvy"
      style={{ height, width: height * TITLE_RATIO }}
    />
  );
}
