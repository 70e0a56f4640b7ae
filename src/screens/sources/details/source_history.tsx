/*
 * Lists when a source was last checked and, if its kind is indexed, last read, with the age of
 * both and the error they left. SourceHistory picks the times and errors from the record, and
 * Event turns one pair into a line.
 */
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { sourceErrorMessageOrDefault } from '../../../core/errors/source_error_message.ts';
import { timeAgo } from '../../../core/texts/time_ago.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { SectionCard } from '../../../orvy_design/rows/section_card.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import { isIndexedKind } from '../../../sources/records/source_kind.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import styles from './source_history.module.css';

/** When a source was last checked and read, and what went wrong then. */
export function SourceHistory({ source }: { source: SourceRecord }) {
  const texts = useTexts();
  const { sourcePages: words } = texts;
  // The state decides whether an error shows, not the stored code: a code left in the record of a
  // source that isn't 'unhealthy' stays hidden.
  const hasFailedCheck = source.health === 'unhealthy';
  // 'stale' counts as a failed index here, just as it leads to the outcome 'error' after an
  // addition.
  const hasFailedIndex = source.indexState === 'error' || source.indexState === 'stale';
  return (
    <SectionCard>
      <dl className={styles.history}>
        <Event
          name={words.lastCheck}
          time={source.lastValidatedAt}
          error={
            hasFailedCheck ? sourceErrorMessageOrDefault(texts, source.lastErrorCode) : undefined
          }
        />
        {isIndexedKind(source.type) && (
          <Event
            name={words.lastIndex}
            time={source.lastIndexedAt}
            error={
              hasFailedIndex ? sourceErrorMessageOrDefault(texts, source.lastIndexError) : undefined
            }
          />
        )}
      </dl>
    </SectionCard>
  );
}

function Event(props: { name: string; time: string | undefined; error: string | undefined }) {
  const texts = useTexts();
  // Reading the time from a provider redraws the line as the clock moves on, so the age keeps
  // growing while the page is open. Before the clock has a value, the event is compared with
  // itself and its age is zero.
  const { value: now } = useProvider(minuteClockProvider);
  // Where no time comes out of this, the line says that it never happened.
  const time = parseIsoTime(props.time ?? '');
  return (
    <div className={styles.event}>
      <dt>{props.name}</dt>
      <dd>{time ? timeAgo(time, now ?? time, texts) : texts.sourcePages.never}</dd>
      {props.error && <dd className={styles.error}>{props.error}</dd>}
    </div>
  );
}
