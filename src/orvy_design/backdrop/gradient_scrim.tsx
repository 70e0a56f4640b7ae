import type { MotionValue } from 'motion';
import { AnimatedBox } from '../../platform/animation/animated_box.tsx';
import type { BackdropLayers } from '../theme/page_backdrop_layers.ts';
import styles from './gradient_scrim.module.css';

interface GradientScrimProps {
  /** CSS gradients from the lowest up. Lengths can be shares of the scrim: `cqmin`, `cqw`, `cqh`. */
  readonly gradients: readonly string[];
  readonly opacity?: number | MotionValue<number>;
}

/** Fills the box around it with gradients. Fading it repaints nothing. */
export function GradientScrim({ gradients, opacity = 1 }: GradientScrimProps) {
  const backgroundImage = gradients.toReversed().join(', ');
  return (
    <div className={styles.scrim} aria-hidden>
      <AnimatedBox className={styles.gradients} style={{ backgroundImage, opacity }} />
    </div>
  );
}

/** A layer of the page backdrop as `GradientScrim` takes it. */
export function cssGradientOf(layer: BackdropLayers[number]): string {
  if (layer.kind === 'linear') {
    const stops = layer.stops.map(({ color, at }) => `${color} ${at * 100}%`);
    return `linear-gradient(${stops.join(', ')})`;
  }
  const [x, y] = layer.center.map((share) => `${(share + 1) * 50}%`);
  return `radial-gradient(circle ${layer.radius * 100}cqmin at ${x} ${y}, ${layer.color}, transparent)`;
}
