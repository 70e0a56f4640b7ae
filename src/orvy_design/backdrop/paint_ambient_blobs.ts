/*
 * Paints one moment of the ambient light from a phase and an intensity, and keeps nothing between
 * calls. The order counts: the blobs come first, a diagonal sheen goes over them, and a vignette
 * darkens both. Each of the three kinds covers the whole canvas with a gradient.
 */
import { colors, withAlpha } from '../theme/colors.ts';

type Wave = (angle: number) => number;

interface Blob {
  readonly color: string;
  /** Centre as shares of the box. */
  readonly x: Wave;
  readonly y: Wave;
  /** As a share of the box's longer side. */
  readonly radius: number;
  readonly opacity: number;
}

const { sin, cos, PI } = Math;

const blobs: readonly Blob[] = [
  {
    color: colors.brandRed,
    x: (a) => 0.24 + 0.06 * sin(a),
    // The factor sets the speed: at 0.8 this wave makes eight full turns in ten periods, so it
    // ends where it began.
    y: (a) => 0.16 + 0.05 * cos(0.8 * a),
    radius: 0.62,
    opacity: 0.18,
  },
  {
    color: colors.ember,
    x: (a) => 0.84 + 0.05 * cos(0.7 * a),
    y: (a) => 0.32 + 0.06 * sin(0.9 * a),
    radius: 0.55,
    opacity: 0.55,
  },
  {
    color: colors.brandRedBright,
    x: (a) => 0.5 + 0.08 * sin(0.6 * a + 1),
    y: (a) => 0.96 + 0.04 * cos(a),
    radius: 0.5,
    opacity: 0.1,
  },
];

interface AmbientPicture {
  readonly width: number;
  readonly height: number;
  /** In periods. The blobs wander at speeds of their own and are back together after ten. */
  readonly phase: number;
  /** 0 to 2. */
  readonly intensity: number;
}

export function paintAmbientBlobs(canvas: CanvasRenderingContext2D, picture: AmbientPicture): void {
  const { width, height, phase, intensity } = picture;
  const fill = (gradient: CanvasGradient) => {
    canvas.fillStyle = gradient;
    canvas.fillRect(0, 0, width, height);
  };
  canvas.clearRect(0, 0, width, height);

  const angle = 2 * PI * phase;
  for (const { color, x, y, radius, opacity } of blobs) {
    const center = [width * x(angle), height * y(angle)] as const;
    const rim = radius * Math.max(width, height);
    const glow = canvas.createRadialGradient(...center, 0, ...center, rim);
    // An opacity of 0.55 at intensity 2 would come to 1.1, hence the limit.
    glow.addColorStop(0, withAlpha(color, Math.min(opacity * intensity, 1)));
    // The same colour at alpha 0 lets the glow fade without a shift in hue.
    glow.addColorStop(1, withAlpha(color, 0));
    fill(glow);
  }

  // It starts between -0.9 and 0.9 widths: at phase 0 that is -0.45, at 0.25 it is 0, and at 0.75
  // it jumps back to -0.9. In a 16:9 box the bright stripe is out of sight at the jump.
  const left = width * (1.8 * ((phase + 0.25) % 1) - 0.9);
  const sheen = canvas.createLinearGradient(left, 0, left + width, height);
  sheen.addColorStop(0.42, '#ffffff00');
  sheen.addColorStop(0.5, withAlpha('#ffffff', 0.04 * intensity));
  sheen.addColorStop(0.58, '#ffffff00');
  fill(sheen);

  const middle = [width / 2, height / 2] as const;
  // In a box of 300 by 169 the edge is about 161 from the middle, and the darkening begins at 58%
  // of that, about 93. Past the edge the last colour goes on into the corners.
  const edge = 0.95 * Math.min(width, height);
  const vignette = canvas.createRadialGradient(...middle, 0, ...middle, edge);
  vignette.addColorStop(0.58, '#00000000');
  vignette.addColorStop(1, '#00000066');
  fill(vignette);
}
