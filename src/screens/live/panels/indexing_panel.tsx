/*
 * Shows a loader with the reason for the wait and, once something was found, how much. Progress,
 * waits and pending syncs come from three providers keyed by source id, and only the given sources
 * count. The hint from useWaitHint wins over the general text.
 */
import { useTexts } from '../../../core/texts/use_texts.ts';
import { BrandLoader } from '../../../orvy_design/progress/brand_loader.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import { indexingProgressProvider } from '../../../sources/progress/indexing_progress.ts';
import { pendingSyncsProvider } from '../../../sources/progress/pending_syncs.ts';
import { sourceIndexWaitProvider } from '../../../sources/progress/source_index_waits.ts';
import type { SourceRecord } from '../../../sources/records/source_record.ts';
import { waitText } from '../../sources/source_state.ts';
import styles from './panels.module.css';

/** Says when there will be channels, and why not yet. */
export function IndexingPanel({ sources }: { sources: readonly SourceRecord[] }) {
  const texts = useTexts();
  const progressBySource = useProvider(indexingProgressProvider);
  // Sources without progress drop out before the sums. With 120 channels and 0 titles from one
  // source, and 30 and 50 from another, the text gets 150 and 50.
  const found = sources
    .map(({ id }) => progressBySource.get(id))
    .filter((one) => one !== undefined);
  const channels = found.reduce((sum, one) => sum + one.channels, 0);
  const titles = found.reduce((sum, one) => sum + one.titles, 0);
  const hint = useWaitHint(sources);
  return (
    <section className={styles.indexing}>
      <BrandLoader size="xl" />
      <h2 className={styles.title}>{texts.live.indexing}</h2>
      <p className={styles.message}>{hint ?? texts.live.indexingHint}</p>
      {channels + titles > 0 && (
        <p className={styles.progress}>{texts.indexing.indexingProgressText(channels, titles)}</p>
      )}
    </section>
  );
}

/** None while a source is being read. */
function useWaitHint(sources: readonly SourceRecord[]): string | undefined {
  const texts = useTexts();
  const waits = useProvider(sourceIndexWaitProvider);
  const pending = useProvider(pendingSyncsProvider);
  const wait = sources.map(({ id }) => waits.get(id)).find((one) => one !== undefined);
  // A pending sync with a wait is held up, not being read. One source being read silences the
  // waits of the others, and the general hint shows instead.
  const isBeingRead = sources.some(({ id }) => pending.has(id) && !waits.has(id));
  if (isBeingRead) return undefined;
  return wait ? waitText(texts, wait) : texts.live.indexedLater;
}
