/*
 * Draws a bar whose filled part is the share of a programme that has passed, worked out again on
 * each render from the clock.
 */
import { clockProvider } from '../../core/environment/clock.ts';
import { minuteClockProvider } from '../../core/environment/minute_clock.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import type { EpgProgramme } from '../epg/epg_programme.ts';
import { programmeProgress } from '../epg/programme_progress.ts';
import styles from './programme_progress_bar.module.css';

interface ProgrammeProgressBarProps {
  readonly programme: Pick<EpgProgramme, 'start' | 'end'>;
}

/** How much of a programme is over. It moves on every minute. */
export function ProgrammeProgressBar({ programme }: ProgrammeProgressBarProps) {
  // The value is not used; watching the minute clock is what renders the bar again. Without this
  // line it would stand still until its parent rendered.
  useProvider(minuteClockProvider);
  const now = useProvider(clockProvider)();
  // A share of 0.5 fills 50% of the width; without a share the bar stays empty.
  const share = programmeProgress(programme.start, programme.end, now) ?? 0;
  return (
    <div className={styles.bar}>
      <div className={styles.done} style={{ width: `${100 * share}%` }} />
    </div>
  );
}
