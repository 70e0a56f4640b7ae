import styles from './page_dashes.module.css';
import { TurnFill } from './turn_fill.tsx';

interface PageDashesProps {
  readonly count: number;
  readonly index: number;
  /** Another one begins a new turn. */
  readonly turn: string | number;
  readonly isRunning: boolean;
}

/** Which of several titles a TV shows, and how much longer. */
export function PageDashes({ count, index, turn, isRunning }: PageDashesProps) {
  return (
    <div className={styles.dashes} aria-hidden>
      {Array.from({ length: count }, (_, place) => (
        <span key={place} className={styles.dash}>
          {place === index && <TurnFill key={turn} state={isRunning ? 'running' : 'whole'} />}
        </span>
      ))}
    </div>
  );
}
