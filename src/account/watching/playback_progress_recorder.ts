import {
  endsTitle,
  isNotice,
  type PlaybackProgress,
} from '../../catalog/playback/playback_progress.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  compareSeasonEpisode,
  type ContentIdentity,
  storageKey,
} from '../../watch_state/content_identity.ts';
import { type ContentSnapshot, shownMediaType } from '../../watch_state/content_snapshot.ts';
import { PlaybackPosition } from '../../watch_state/playback_position.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import {
  type MarkWatchedAndAdvance,
  markWatchedAndAdvanceProvider,
  type MarkWatchedRequest,
  type NextEpisodeHint,
} from './mark_watched_and_advance.ts';

/** Who leaves earlier only had a look. */
const FIRST_KEPT_MS = 10_000;

/** Keeps how far people watch, for all players. */
export class PlaybackProgressRecorder {
  /** Episodes seen to their end in this run: their credits go on and are reported too. */
  private readonly finished = new Set<string>();

  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly markWatched: MarkWatchedAndAdvance,
  ) {}

  async record(request: PlaybackRequest, told: PlaybackProgress): Promise<void> {
    const { identity, isLive } = request;
    const { position, duration, rewound } = told;
    const scope = await this.progress.currentScope();
    if (!scope || !identity || isLive || isNotice(request, duration)) return;
    const report = {
      identity,
      snapshot: request.mediaInfo ?? bareSnapshot(request, identity),
      positionMs: position,
      durationMs: duration,
      rewound,
      lastSourceId: request.sourceId,
      lastSourceName: request.sourceName,
      lastCandidateId: request.candidateId,
    };
    const key = `${scope.accountId}|${scope.profileId}|${storageKey(identity)}`;
    const isAtEnd = told.completed || PlaybackPosition.isInEndWindow(position, duration);
    if (isAtEnd && endsTitle(request, duration)) {
      const isEpisode = identity.mediaType === 'episode' && identity.episodeNumber !== undefined;
      if (!isEpisode) await this.progress.saveProgress({ ...report, completed: true }, scope);
      else if (!this.finished.has(key)) {
        const seen = { ...report, hint: nextEpisodeFromRequest(request, report) };
        this.finished.add(key);
        await this.markWatched.call(seen, scope).catch((error: unknown) => {
          // The next report tries again.
          this.finished.delete(key);
          throw error;
        });
      }
      return;
    }
    this.finished.delete(key);
    const isGlance = position < FIRST_KEPT_MS;
    if (isGlance && !(await this.progress.findByIdentity(identity, scope))) return;
    await this.progress.saveProgress({ ...report, completed: false }, scope);
  }
}

export const playbackProgressRecorderProvider = provider(
  (ref) =>
    new PlaybackProgressRecorder(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(markWatchedAndAdvanceProvider),
    ),
);

/** The next one that the source of the playback has. */
function nextEpisodeFromRequest(
  { episodes }: PlaybackRequest,
  { identity, snapshot }: MarkWatchedRequest,
): NextEpisodeHint | undefined {
  if (identity.seasonNumber === undefined || identity.episodeNumber === undefined) return undefined;
  const [next] = episodes
    .flatMap((entry) => (entry.identity ? [{ ...entry, identity: entry.identity }] : []))
    .filter((entry) => compareSeasonEpisode(entry.identity, identity) > 0)
    .toSorted((a, b) => compareSeasonEpisode(a.identity, b.identity));
  return (
    next && {
      identity: next.identity,
      snapshot: next.mediaInfo ?? snapshot,
      lastSourceId: next.sourceId,
      lastSourceName: next.sourceName,
      lastCandidateId: next.id,
    }
  );
}

function bareSnapshot({ title }: PlaybackRequest, identity: ContentIdentity): ContentSnapshot {
  return { title, provider: identity.provider, mediaType: shownMediaType(identity) };
}
