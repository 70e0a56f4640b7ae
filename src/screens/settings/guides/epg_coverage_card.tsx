/*
 * Shows which share of the channels has a guide, as a percentage, a count and a bar, with the age
 * of the measurement. The figures come in as a prop; only the current time is read here. Without a
 * usable measurement a short note takes the place of all of it.
 */
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { timeAgo } from '../../../core/texts/time_ago.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import type { EpgMatchStats } from '../../../live/epg/matching/epg_match_stats.ts';
import { SlimProgressBar } from '../../../orvy_design/progress/slim_progress_bar.tsx';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import styles from './epg_coverage_card.module.css';

/** How many channels the guides tell something about. */
export function EpgCoverageCard({ stats }: { stats: EpgMatchStats | undefined }) {
  const texts = useTexts();
  // Following the minute clock keeps the age up to date while the page stays open.
  const { value: now } = useProvider(minuteClockProvider);
  const { guides } = texts;
  // The channels are counted when they are matched, so after a start there is nothing to compare with.
  if (!stats?.matchedAt || stats.totalChannels === 0) {
    return (
      <SectionCard>
        <p className={styles.unknown}>{guides.coverageNotMeasured}</p>
      </SectionCard>
    );
  }
  const { matchedChannels, totalChannels, matchedAt } = stats;
  // The check above has ruled out a total of zero, so the division is sound. The cap keeps the
  // percentage and the bar at full if more channels were matched than are counted now: 9100 of
  // 9000 gives 1, while the text still names both numbers.
  const share = Math.min(matchedChannels / totalChannels, 1);
  // Until the clock has a value, the time of the match stands in for now, which makes the age
  // zero.
  return (
    <SectionCard>
      <div className={styles.coverage}>
        <strong className={styles.share}>
          {share.toLocaleString(texts.localeName, { style: 'percent' })}
        </strong>
        <p className={styles.count}>{guides.channelsWithGuide(matchedChannels, totalChannels)}</p>
        <p className={styles.time}>
          {guides.coverageMeasured(timeAgo(matchedAt, now ?? matchedAt, texts))}
        </p>
        <div className={styles.bar}>
          <SlimProgressBar value={share} />
        </div>
      </div>
    </SectionCard>
  );
}
