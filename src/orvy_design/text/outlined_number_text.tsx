/*
 * Draws the text twice at the same spot of an SVG: in black within a mask, which blanks the inside
 * of the glyphs, and as a coloured stroke seen through that mask.
 */
import { useId } from 'react';
import styles from './outlined_number_text.module.css';

/** Hollow digits: only the outer half of their outline is drawn, and what lies behind shows through. */
export function OutlinedNumberText(props: {
  text: string;
  color: string;
  /**
   * A stroke is centred on the glyph's edge and the mask hides its inner half, so it is drawn at
   * double width: 3 stays visible of 6.
   */
  outlineWidth?: number;
  className?: string;
}) {
  const { text, color, outlineWidth = 3, className = '' } = props;
  // Ids count for the whole document, so each number needs a mask id of its own.
  const maskId = useId();
  const position = { y: '50%', dominantBaseline: 'central' } as const;
  return (
    <span className={`${styles.number} ${className}`}>
      <span className={styles.room}>{text}</span>
      <svg aria-hidden>
        <mask id={maskId} maskUnits="userSpaceOnUse" x="-50%" y="-50%" width="200%" height="200%">
          <rect x="-50%" y="-50%" width="200%" height="200%" fill="white" />
          <text {...position} fill="black">
            {text}
          </text>
        </mask>
        <g mask={`url(#${maskId})`}>
          <text {...position} fill="none" stroke={color} strokeWidth={2 * outlineWidth}>
            {text}
          </text>
        </g>
      </svg>
    </span>
  );
}
