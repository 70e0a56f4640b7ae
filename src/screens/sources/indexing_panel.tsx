/*
 * Stands in for content that sources have yet to bring, with a loader, a title and a line of
 * explanation. Progress is summed over the given sources, while `useWaitHint` looks for a reason
 * for the delay, which then replaces the caller's message. Both read from providers, so the panel
 * changes along with them.
 */
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { BrandLoader } from '../../orvy_design/progress/brand_loader.tsx';
import { useProvider } from '../../platform/providers/react.tsx';
import { indexingProgressProvider } from '../../sources/progress/indexing_progress.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import { sourceIndexWaitProvider } from '../../sources/progress/source_index_waits.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { unreadSourceIdsProvider } from '../../sources/store/active_sources.ts';
import styles from './indexing_panel.module.css';
import { waitText } from './source_state.ts';

interface IndexingPanelProps {
  readonly sources: readonly SourceRecord[];
  readonly title: string;
  /** What comes of it, and when. */
  readonly message: string;
}

/** In the place of what the sources will bring. Says why it isn't there yet. */
export function IndexingPanel({ sources, title, message }: IndexingPanelProps) {
  const texts = useTexts();
  const progressBySource = useProvider(indexingProgressProvider);
  // Sources without reported progress are dropped before summing. One with 100 channels and 20
  // titles and another with 50 and 5 give 150 and 25.
  const found = sources
    .map(({ id }) => progressBySource.get(id))
    .filter((one) => one !== undefined);
  const channels = found.reduce((sum, one) => sum + one.channels, 0);
  const titles = found.reduce((sum, one) => sum + one.titles, 0);
  const hint = useWaitHint(sources);
  return (
    <section className={styles.panel}>
      <BrandLoader size="xl" />
      <h2 className={styles.title}>{title}</h2>
      <p className={styles.message}>{hint ?? message}</p>
      {channels + titles > 0 && (
        <p className={styles.progress}>{texts.indexing.indexingProgressText(channels, titles)}</p>
      )}
    </section>
  );
}

/** None while a source is being read, or when all have been. */
function useWaitHint(sources: readonly SourceRecord[]): string | undefined {
  const texts = useTexts();
  const waits = useProvider(sourceIndexWaitProvider);
  const pending = useProvider(pendingSyncsProvider);
  // The first wait in the order of `sources` is the one told.
  const wait = sources.map(({ id }) => waits.get(id)).find((one) => one !== undefined);
  // Not limited to `sources`. Until the ids have loaded, the empty default counts as all read,
  // which keeps a hint from showing too early.
  const areRead = useProvider(unreadSourceIdsProvider, ({ value = [] }) => value.length === 0);
  // A source can be pending and waiting at once; it counts as being read only without a wait.
  const isBeingRead = sources.some(({ id }) => pending.has(id) && !waits.has(id));
  const hasOtherDevices = useProvider(isSignedInProvider);
  // Comes before the wait, so one source being read hides the reasons of the others.
  if (areRead || isBeingRead) return undefined;
  if (wait) return waitText(texts, wait);
  return hasOtherDevices ? texts.live.indexedLater : undefined;
}
