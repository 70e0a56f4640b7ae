/*
 * Draws the animated brand mark in a box that screen readers meet as a progress bar. The size
 * picks the height in pixels and the tone picks a pair of colours; the movement itself is left to
 * AnimatedBrandMark.
 */
import { AnimatedBrandMark } from '../brand/animated_brand_mark.tsx';
import { MARK_RATIO } from '../brand/brand_mark.tsx';
import type { BrandTone } from '../brand/brand_tone.ts';
import { colors } from '../theme/colors.ts';
import type { BrandLoaderSize } from './brand_loader_size.ts';

/** In logical pixels. */
const DIAMETERS: Record<BrandLoaderSize, number> = { xs: 14, sm: 16, md: 20, lg: 28, xl: 48 };

const monoColors = { primary: '#fff', secondary: colors.ember };
const brandColors = { primary: colors.brandRedDeep, secondary: '#fff' };

interface BrandLoaderProps {
  readonly tone?: BrandTone;
  readonly size: BrandLoaderSize;
}

/** Says that something loads. All loaders on the screen move alike. */
export function BrandLoader({ tone = 'color', size }: BrandLoaderProps) {
  const diameter = DIAMETERS[size];
  // The diameter is the height, and the width follows from the mark's ratio. Without flex none, a
  // tight row could squeeze the box.
  return (
    <div
      role="progressbar"
      aria-label="Loading"
      style={{ flex: 'none', width: diameter * MARK_RATIO, height: diameter }}
    >
      <AnimatedBrandMark {...(tone === 'mono' ? monoColors : brandColors)} />
    </div>
  );
}
