import { cubicBezier } from 'motion';

/** Bends a way from 0 to 1. */
export type Curve = (progress: number) => number;

export const linear: Curve = (progress) => progress;

/** A cubic curve by its four control values. */
export function cubic(x1: number, y1: number, x2: number, y2: number): Curve {
  return cubicBezier(x1, y1, x2, y2);
}

/** Rests at 0 until `begin`, then follows the curve, and rests at 1 from `end` on. */
export function interval(begin: number, end: number, curve: Curve = linear): Curve {
  return (progress) => {
    // An interval that is a single point must not hide an end.
    if (progress === 0 || progress === 1) return progress;
    if (progress >= end) return 1;
    if (progress <= begin) return 0;
    return curve((progress - begin) / (end - begin));
  };
}

/** How movements begin and end, as control points of a cubic curve. */
export const curves = {
  standard: [0.215, 0.61, 0.355, 1],
  exit: [0.55, 0.055, 0.675, 0.19],
  easeIn: [0.42, 0, 1, 1],
  easeOut: [0, 0, 0.58, 1],
  emphasised: [0.2, 0, 0, 1],
} as const;
