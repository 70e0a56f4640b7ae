/*
 * Puts its children on a card below an optional heading, which also names the section for a screen
 * reader.
 */
import { useId, type ReactNode } from 'react';
import styles from './section_card.module.css';

interface SectionCardProps {
  readonly title?: string;
  /** Rows, mostly. */
  readonly children: ReactNode;
}

/** Rows that belong together. */
export function SectionCard({ title, children }: SectionCardProps) {
  // Differs for each card on the page, so a section points to its own heading. Hooks can't be
  // called conditionally, so it is made without a title too.
  const titleId = useId();
  return (
    <section aria-labelledby={title && titleId}>
      {title && (
        <h2 id={titleId} className={styles.title}>
          {title}
        </h2>
      )}
      <div className={styles.card}>{children}</div>
    </section>
  );
}
