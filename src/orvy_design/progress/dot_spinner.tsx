/*
 * Draws a ring of dots that fade around the circle, worked out once at load and shared by the
 * spinners.
 */
import styles from './dot_spinner.module.css';

const DOT_COUNT = 8;

/** The lit dot is at the top; the further behind it, the fainter. */
const dots = Array.from({ length: DOT_COUNT }, (_, index) => {
  // The quarter turn taken off moves index 0 from the right to the top, at (50, 12).
  const angle = (index * 2 * Math.PI) / DOT_COUNT - Math.PI / 2;
  // Index 0 is 0 behind and fully lit, index 7 is 1 behind, and index 1 is 7 behind with an
  // opacity of 0.25. These differ for each dot, so they can serve as keys.
  const behind = (DOT_COUNT - index) % DOT_COUNT;
  return {
    cx: 50 + 38 * Math.cos(angle),
    cy: 50 + 38 * Math.sin(angle),
    fillOpacity: 1 - (behind * 0.75) / (DOT_COUNT - 1),
  };
});

interface DotSpinnerProps {
  /** In logical pixels. */
  readonly size: number;
  readonly color: string;
}

export function DotSpinner({ size, color }: DotSpinnerProps) {
  return (
    <svg
      className={styles.spinner}
      viewBox="0 0 100 100"
      width={size}
      height={size}
      fill={color}
      aria-hidden
    >
      {dots.map((dot) => (
        <circle key={dot.fillOpacity} r={11} {...dot} />
      ))}
    </svg>
  );
}
