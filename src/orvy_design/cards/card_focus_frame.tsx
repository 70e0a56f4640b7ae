import type { CSSProperties, ReactNode } from 'react';
import styles from './card_focus_frame.module.css';
import type { HeroFocusFlags } from './interactive_card_frame.tsx';

interface CardFocusFrameProps {
  readonly flags: HeroFocusFlags;
  /** How large it gets while it is pointed at. */
  readonly scale: number;
  readonly children: ReactNode;
}

/** The picture of a card, which comes nearer while it is pointed at. */
export function CardFocusFrame({ flags, scale, children }: CardFocusFrameProps) {
  const { hovered, focused, pressed } = flags;
  return (
    <div
      className={styles.frame}
      data-lit={hovered || focused}
      data-focused={focused}
      data-pressed={pressed}
      style={{ '--scale': scale } as CSSProperties}
    >
      {children}
    </div>
  );
}
