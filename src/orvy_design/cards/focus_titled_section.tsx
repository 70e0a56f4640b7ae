import type { ReactNode } from 'react';
import styles from './focus_titled_section.module.css';

interface FocusTitledSectionProps {
  readonly title: string;
  /** Shown after the title. */
  readonly trailing?: ReactNode;
  readonly children: ReactNode;
}

/** A part of a page whose title lights up while the focus is inside. */
export function FocusTitledSection({ title, trailing, children }: FocusTitledSectionProps) {
  return (
    <section className={styles.section}>
      <div className={styles.header}>
        <h2 className={styles.title}>{title}</h2>
        {trailing}
      </div>
      {children}
    </section>
  );
}
