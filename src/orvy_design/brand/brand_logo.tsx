/*
 * Turns one expansion value into the width of the logo and the look of its two layers. All of it
 * derives from that motion value, so the change runs without rendering the component again, and
 * backwards along the same path.
 */
import type { MotionValue } from 'motion';
import { motion, useTransform } from 'motion/react';
import { cubic, interval } from '../../platform/animation/curves.ts';
import { curves } from '../../platform/animation/curves.ts';
import styles from './brand_logo.module.css';
import { BrandMark } from './brand_mark.tsx';
import { BrandTitle, TITLE_RATIO } from './brand_title.tsx';

const HEIGHT = 34;

const easeIn = cubic(...curves.easeIn);
/**
 * The mark is gone at 0.55, while the title begins to appear at 0.35, so between the two both are
 * partly visible and the logo is never empty.
 */
const markFades = interval(0.1, 0.55, easeIn);
const markShrinks = interval(0, 0.55, easeIn);
const titleAppears = interval(0.35, 0.85, cubic(...curves.easeOut));
const titleArrives = interval(0.3, 0.9, cubic(...curves.standard));

/** The mark on the collapsed rail (0), which becomes the title as the rail expands (1). */
export function BrandLogo({ expansion }: { expansion: MotionValue<number> }) {
  // The width follows the expansion evenly, from a square of 34 to the full title; only the layers
  // are eased.
  const width = useTransform(expansion, [0, 1], [HEIGHT, HEIGHT * TITLE_RATIO]);
  const markOpacity = useTransform(expansion, (value) => 1 - markFades(value));
  // It shrinks to three quarters of its size by the time it has faded.
  const markScale = useTransform(expansion, (value) => 1 - 0.25 * markShrinks(value));
  const titleOpacity = useTransform(expansion, titleAppears);
  // The title starts 8% of its own width to the left and is in place at 0.9, shortly after it has
  // become opaque at 0.85.
  const titleX = useTransform(expansion, (value) => `${-8 * (1 - titleArrives(value))}%`);
  return (
    <motion.div className={styles.logo} style={{ width, height: HEIGHT }}>
      <motion.div className={styles.title} style={{ x: titleX, opacity: titleOpacity }}>
        <BrandTitle height={HEIGHT} tone="light" />
      </motion.div>
      <motion.div className={styles.mark} style={{ scale: markScale, opacity: markOpacity }}>
        <BrandMark size={HEIGHT} tone="light" />
      </motion.div>
    </motion.div>
  );
}
