/*
 * Puts a heading, with room for something beside it, above whatever content it is given.
 */
import type { ReactNode } from 'react';
import styles from './phone.module.css';

interface DetailsSectionProps {
  readonly title: string;
  /**
   * Shares the row of the heading; left out, the title stands there alone.
   */
  readonly trailing?: ReactNode;
  readonly children: ReactNode;
}

/** A titled part of a phone's page. */
export function DetailsSection({ title, trailing, children }: DetailsSectionProps) {
  return (
    <section>
      <div className={styles.sectionHead}>
        <h2 className={styles.sectionTitle}>{title}</h2>
        {trailing}
      </div>
      {children}
    </section>
  );
}
