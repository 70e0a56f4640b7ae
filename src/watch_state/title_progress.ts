/*
 * Answers what was watched of a title, or whether anything was, and keeps the answer current. Both
 * providers hand their query to one helper, which runs it again after the repository reports a
 * change.
 */
import { watchUser } from '../core/session/user_scope.ts';
import { asyncProvider, family } from '../platform/providers/providers.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from './playback_progress_repository.ts';
import type { ProgressLookupKey } from './playback_progress_statements.ts';

/** What was watched of a title, its episodes included: the unfinished first. */
export const titleProgressEntriesProvider = family((title: ProgressLookupKey) =>
  afterEachChange((progress) => progress.listForTitle(title)),
);

export const hasProgressProvider = family((title: ProgressLookupKey) =>
  afterEachChange((progress) => progress.hasProgress(title)),
);

function afterEachChange<T>(read: (progress: PlaybackProgressRepository) => Promise<T>) {
  return asyncProvider(
    (ref) => {
      watchUser(ref);
      const progress = ref.watch(playbackProgressRepositoryProvider);
      // Listening starts before the read, so a change that arrives while the read is under way
      // still leads to a new one. Disposal ends the listening.
      ref.onDispose(progress.changes.listen(() => ref.invalidateSelf()));
      return read(progress);
    },
    { auto: true },
  );
}
