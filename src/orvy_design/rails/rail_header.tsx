import type { ReactNode } from 'react';
import styles from './rail_header.module.css';

interface RailHeaderProps {
  readonly title: string;
  /** Shown after the title. */
  readonly trailing?: ReactNode;
}

/** The title above a row of cards on a desktop. */
export function RailHeader({ title, trailing }: RailHeaderProps) {
  return (
    <header className={styles.header}>
      <h2 className={styles.title}>{title}</h2>
      {trailing}
    </header>
  );
}
