/*
 * Shows how far the search for streams has come, as a status, so that screen readers announce
 * changes without moving the focus.
 */
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import styles from './sources.module.css';
import { useSearchProgressText } from './use_search_progress_text.ts';

export function SourceSearchProgressLine({ found }: { found: TitleStreamCandidates | undefined }) {
  return (
    <p className={styles.progress} role="status">
      {useSearchProgressText(found)}
    </p>
  );
}
