import { useEffect, useState } from 'react';
import styles from './page_dashes.module.css';
import { TURN_MS } from './use_rotation.ts';

/** A CSS animation, one of few steps too, has the browser draw 60 pictures a second. */
const STEPS = 12;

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
          {place === index && <Fill key={turn} isRunning={isRunning} />}
        </span>
      ))}
    </div>
  );
}

function Fill({ isRunning }: { isRunning: boolean }) {
  const [step, setStep] = useState(0);
  useEffect(() => {
    if (!isRunning) return undefined;
    const timer = setInterval(() => setStep((old) => old + 1), TURN_MS / STEPS);
    return () => clearInterval(timer);
  }, [isRunning]);
  return (
    <span
      className={styles.fill}
      style={{ width: isRunning ? `${(100 * step) / STEPS}%` : '100%' }}
    />
  );
}
