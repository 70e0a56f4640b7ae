/*
 * Writes a title and an optional second line below a card, and marks the title while the card is
 * active.
 */
import styles from './card_caption.module.css';

interface CardCaptionProps {
  readonly title: string;
  readonly subtitle?: string | undefined;
  /** Whether the card is pointed at. */
  readonly isActive: boolean;
}

/**
 * React writes `data-active` as "true" or "false", so styles must match the value, not the mere
 * presence of the attribute. An empty subtitle leaves out its paragraph.
 */
export function CardCaption({ title, subtitle, isActive }: CardCaptionProps) {
  return (
    <div className={styles.caption}>
      <p className={styles.title} data-active={isActive}>
        {title}
      </p>
      {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
    </div>
  );
}
