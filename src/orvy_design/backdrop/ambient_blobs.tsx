/*
 * Draws wandering light on a small canvas that is stretched over its box. A resize observer sets
 * the canvas size and paints at once, while an intersection observer starts and stops the frame
 * loop. With reduced motion the loop never starts, and the paint after a resize is the only one.
 */
import { useEffect, useRef } from 'react';
import { useReducedMotion } from '../../platform/animation/reduced_motion.ts';
import styles from './ambient_blobs.module.css';
import { paintAmbientBlobs } from './paint_ambient_blobs.ts';

const PERIOD_MS = 24_000;
const RESTING_PHASE = 0.16;
/** They are slow and soft: more pictures, or larger ones, would look the same. */
const LEAST_FRAME_MS = 45;
/**
 * A box 1200 logical pixels wide gets a canvas of 300.
 */
const PIXELS_PER_LOGICAL_PIXEL = 1 / 4;

/** Soft red light that wanders behind a page. */
export function AmbientBlobs({ intensity }: { intensity: number }) {
  const canvas = useRef<HTMLCanvasElement>(null);
  const stands = useReducedMotion();
  useEffect(() => animateBlobs(canvas.current!, intensity, stands), [intensity, stands]);
  return <canvas ref={canvas} className={styles.canvas} aria-hidden />;
}

function animateBlobs(canvas: HTMLCanvasElement, intensity: number, stands: boolean): () => void {
  const context = canvas.getContext('2d');
  if (!context) return () => {};
  let frame = 0;
  let paintedAt = -Infinity;

  const paint = (time: number) => {
    const { width, height } = canvas;
    const phase = stands ? RESTING_PHASE : time / PERIOD_MS;
    paintAmbientBlobs(context, { width, height, phase, intensity });
    paintedAt = time;
  };
  const goOn = (time: number) => {
    frame = requestAnimationFrame(goOn);
    // At 60 frames a second about 17 ms lie between calls, so every third one paints, some 50 ms
    // apart.
    if (time - paintedAt >= LEAST_FRAME_MS) paint(time);
  };
  const sizes = new ResizeObserver(() => {
    canvas.width = Math.ceil(canvas.clientWidth * PIXELS_PER_LOGICAL_PIXEL);
    canvas.height = Math.ceil(canvas.clientHeight * PIXELS_PER_LOGICAL_PIXEL);
    // Setting its size clears a canvas, so it is painted again without waiting for a frame.
    // `performance.now()` has the time base of the frames, which keeps the phase from jumping.
    paint(performance.now());
  });
  // On a covered page it rests.
  const visibility = new IntersectionObserver((entries) => {
    // The old request goes first, or a second report of visibility would leave two loops running.
    cancelAnimationFrame(frame);
    if (entries.at(-1)?.isIntersecting && !stands) frame = requestAnimationFrame(goOn);
  });
  sizes.observe(canvas);
  visibility.observe(canvas);
  return () => {
    cancelAnimationFrame(frame);
    sizes.disconnect();
    visibility.disconnect();
  };
}
