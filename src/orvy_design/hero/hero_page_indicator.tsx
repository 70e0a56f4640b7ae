import type { CSSProperties } from 'react';
import styles from './hero_page_indicator.module.css';
import { TURN_MS } from './use_rotation.ts';

interface HeroPageIndicatorProps {
  readonly count: number;
  readonly current: number;
  /** Another one begins a new turn. */
  readonly turn: string | number;
  readonly isRunning: boolean;
  /** Names a page for those who don't see it. */
  readonly labelOf: (index: number) => string;
  readonly onSelect: (index: number) => void;
}

/** Which of several titles is shown, how much longer, and the way to the others. */
export function HeroPageIndicator(props: HeroPageIndicatorProps) {
  const { count, current, turn, isRunning, labelOf, onSelect } = props;
  return (
    <div className={styles.pages}>
      {Array.from({ length: count }, (_, index) => (
        <button
          key={index}
          type="button"
          className={styles.page}
          aria-label={labelOf(index)}
          aria-current={index === current}
          onClick={() => onSelect(index)}
        >
          <span className={styles.dash}>
            {index === current && (
              <span
                key={turn}
                className={styles.fill}
                data-running={isRunning}
                style={{ '--turn': `${TURN_MS}ms` } as CSSProperties}
              />
            )}
          </span>
        </button>
      ))}
    </div>
  );
}
