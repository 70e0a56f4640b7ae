import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import {
  AsyncValue,
  family,
  provider,
  streamProvider,
} from '../../platform/providers/providers.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { completeFinishedProgressProvider } from './complete_finished_progress.ts';

type Records = readonly PlaybackProgressRecord[];

const NOTHING = AsyncValue.data<Records>([]);

/** What the profile in use can go on with, the last watched first. */
export const continueWatchingProvider = provider<AsyncValue<Records>>((ref) => {
  const profileId = ref.watch(isSignedInProvider)
    ? ref.watch(selectedProfileIdProvider)
    : undefined;
  return profileId ? ref.watch(inProgressProvider(profileId)) : NOTHING;
});

/** One for each profile, or a profile would see that of the one before while its own loads. */
const inProgressProvider = family((profileId: string) =>
  streamProvider<Records>(
    async (ref, emit) => {
      const progress = ref.watch(playbackProgressRepositoryProvider);
      ref.onDispose(progress.changes.listen(emit));
      const repaired = ref.read(repairedProfilesProvider);
      if (!repaired.has(profileId)) {
        repaired.add(profileId);
        // Whatever it can't finish is still there to go on with.
        ref
          .read(completeFinishedProgressProvider)
          .call()
          .catch(() => undefined);
      }
      await progress.emitChanged();
    },
    { auto: true },
  ),
);

/** Those whose finished titles were looked for in this run of the app. */
const repairedProfilesProvider = provider(() => new Set<string>());
