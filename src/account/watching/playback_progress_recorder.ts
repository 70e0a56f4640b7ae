import { knownTitleYear } from '../../catalog/episodes/episode_lookup.ts';
import {
  endsTitle,
  isNotice,
  type PlaybackProgress,
} from '../../catalog/playback/playback_progress.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { wantedLanguage } from '../../catalog/ranking/compare_candidates.ts';
import { candidateRankingProvider } from '../../catalog/ranking/rank_stream_candidates.ts';
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  compareSeasonEpisode,
  type ContentIdentity,
  storageKey,
} from '../../watch_state/content_identity.ts';
import { type ContentSnapshot, shownMediaType } from '../../watch_state/content_snapshot.ts';
import type { LastSource } from '../../watch_state/next_progress.ts';
import { PlaybackPosition } from '../../watch_state/playback_position.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import type { KeptVersion } from '../../watch_state/played_version.ts';
import {
  type MarkWatchedAndAdvance,
  markWatchedAndAdvanceProvider,
  type MarkWatchedRequest,
  type NextEpisodeHint,
} from './mark_watched_and_advance.ts';
import { WatchedTime } from './watched_time.ts';

/** Who leaves earlier only had a look. */
const FIRST_KEPT_MS = 10_000;
/** Who leaves earlier what started unasked may not have wanted it so: in many films nobody speaks at first. */
const ACCEPTED_MS = 5 * 60_000;

/** What is kept with a version besides. */
type Circumstances = Pick<KeptVersion, 'wantedLanguage' | 'titleYear'>;

/** Keeps how far people watch, for all players. */
export class PlaybackProgressRecorder {
  /** Episodes seen to their end in this run: their credits go on and are reported too. */
  private readonly finished = new Set<string>();
  private readonly watched = new WatchedTime();

  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly markWatched: MarkWatchedAndAdvance,
    private readonly clock: Clock,
    private readonly circumstancesOf: (title: ContentIdentity) => Circumstances,
  ) {}

  async record(request: PlaybackRequest, told: PlaybackProgress): Promise<void> {
    const { identity, isLive } = request;
    const { position, duration, rewound } = told;
    const scope = await this.progress.currentScope();
    if (!scope || !identity || isLive || isNotice(request, duration)) return;
    const isAtEnd = told.completed || PlaybackPosition.isInEndWindow(position, duration);
    const isSeen = isAtEnd && endsTitle(request, duration);
    const key = `${scope.accountId}|${scope.profileId}|${storageKey(identity)}`;
    const isAccepted = this.isAccepted(key, request, position) || isSeen;
    const report = {
      identity,
      snapshot: request.mediaInfo ?? bareSnapshot(request, identity),
      positionMs: position,
      durationMs: duration,
      rewound,
      lastSourceId: request.sourceId,
      lastSourceName: request.sourceName,
      ...(isAccepted && this.streamOf(request, identity)),
    };
    if (isSeen) {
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

  /** Whether the viewer means to go on with this stream: it was chosen by hand, or watched for a while. */
  private isAccepted(key: string, request: PlaybackRequest, position: number): boolean {
    const { resumePosition = 0, isChosen } = request;
    const playback = [key, resumePosition, PlaybackRequest.sessionKey(request)].join('|');
    const place = { position, time: this.clock().getTime() };
    const watchedMs = this.watched.follow(playback, resumePosition, place);
    return watchedMs >= (isChosen ? FIRST_KEPT_MS : ACCEPTED_MS);
  }

  private streamOf(
    { candidateId, version }: PlaybackRequest,
    identity: ContentIdentity,
  ): Partial<LastSource> {
    const now = { keptAt: this.clock().getTime(), ...this.circumstancesOf(identity) };
    return { lastCandidateId: candidateId, lastVersion: version && { ...version, ...now } };
  }
}

export const playbackProgressRecorderProvider = provider(
  (ref) =>
    new PlaybackProgressRecorder(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(markWatchedAndAdvanceProvider),
      ref.watch(clockProvider),
      (title) => ({
        wantedLanguage: wantedLanguage(ref.read(candidateRankingProvider)),
        titleYear: knownTitleYear(ref, title),
      }),
    ),
);

/** The next one that the source of the playback has. */
function nextEpisodeFromRequest(
  { episodes }: PlaybackRequest,
  { identity, snapshot, lastVersion }: MarkWatchedRequest,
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
      lastVersion,
    }
  );
}

function bareSnapshot({ title }: PlaybackRequest, identity: ContentIdentity): ContentSnapshot {
  return { title, provider: identity.provider, mediaType: shownMediaType(identity) };
}
