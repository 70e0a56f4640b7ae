/*
 * Turns the reports of a player into stored progress. A report first adds to the time watched,
 * which decides whether the stream is noted as playing and whether it counts as accepted; then the
 * position is saved as unfinished or, at the end of a title, as completed. A finished episode goes
 * through MarkWatchedAndAdvance, with the next one that the request lists as a hint. The finished
 * episodes and the watched time are held by the recorder itself, so the reports of one playback
 * have to reach the same instance.
 */
import { knownTitleYear } from '../../catalog/episodes/episode_lookup.ts';
import { lastEpisodeOf, nextListedEpisode } from '../../catalog/episodes/listed_episode.ts';
import { playNextEpisode } from '../../catalog/episodes/resolve_episode.ts';
import {
  endsTitle,
  isNotice,
  type PlaybackProgress,
} from '../../catalog/playback/playback_progress.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { type ChosenStream, lastChosenAtOnce } from '../../catalog/ranking/chosen_stream.ts';
import { wantedLanguage } from '../../catalog/ranking/compare_candidates.ts';
import { failedStreamsProvider } from '../../catalog/ranking/failed_streams.ts';
import { candidateRankingProvider } from '../../catalog/ranking/rank_stream_candidates.ts';
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  compareSeasonEpisode,
  type ContentIdentity,
  storageKey,
  titleOf,
} from '../../watch_state/content_identity.ts';
import { type ContentSnapshot, shownMediaType } from '../../watch_state/content_snapshot.ts';
import type { LastSource } from '../../watch_state/next_progress.ts';
import { PlaybackPosition } from '../../watch_state/playback_position.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { type KeptVersion, speaksAlike } from '../../watch_state/played_version.ts';
import {
  type MarkWatchedAndAdvance,
  markWatchedAndAdvanceProvider,
  type MarkWatchedRequest,
  type NextEpisodeHint,
} from './mark_watched_and_advance.ts';
import { WatchedTime } from './watched_time.ts';

/** Who leaves earlier only had a look. */
const FIRST_KEPT_MS = 10_000;
/** What is only called like the title may have been chosen by mistake. */
const NO_MISTAKE_MS = 60_000;
/** Who leaves earlier what started unasked may not have wanted it so: in many films nobody speaks at first. */
const ACCEPTED_MS = 5 * 60_000;

/** What is kept with a version besides. */
type Circumstances = Pick<KeptVersion, 'wantedLanguage' | 'titleYear' | 'savesData'>;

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
    private readonly findChoice: (title: ProgressLookupKey) => Promise<ChosenStream>,
    private readonly findNext: (present: PlaybackRequest) => Promise<PlaybackRequest | undefined>,
    private readonly notePlaying: (request: PlaybackRequest) => Promise<void>,
  ) {}

  async record(request: PlaybackRequest, told: PlaybackProgress): Promise<void> {
    const { identity, isLive } = request;
    const { position, duration, rewound } = told;
    if (isLive || isNotice(request, duration)) return;
    const scope = await this.progress.currentScope();
    // Account and profile are part of the key, so the same episode is followed apart for each
    // profile. Without a scope those parts stay empty, and the time is followed all the same.
    const key = [scope?.accountId, scope?.profileId, identity && storageKey(identity)].join('|');
    // Comes before the check for scope and identity, so that a stream is noted as playing even
    // where no progress can be kept.
    const watchedMs = this.followWatched(key, request, position);
    if (watchedMs >= FIRST_KEPT_MS) {
      // The position matters more.
      reportFailureUnawaited(this.notePlaying(request), 'playback_note_playing');
    }
    if (!scope || !identity) return;
    const isAtEnd = told.completed || PlaybackPosition.isInEndWindow(position, duration);
    // The end of the stream is not enough: where endsTitle says no, the report is saved further
    // down as unfinished.
    const isSeen = isAtEnd && endsTitle(request, duration);
    // Reaching the end accepts a stream at once. Who resumes two minutes before it couldn't reach
    // the five minutes of ACCEPTED_MS.
    const isAccepted = watchedMs >= acceptedAfter(request) || isSeen;
    const stream = await this.streamOf(request, identity, isAccepted);
    const report = {
      identity,
      snapshot: request.mediaInfo ?? bareSnapshot(request, identity),
      positionMs: position,
      durationMs: duration,
      rewound,
      lastSourceId: request.sourceId,
      lastSourceName: request.sourceName,
      ...stream,
    };
    if (isSeen) {
      const isEpisode = identity.mediaType === 'episode' && identity.episodeNumber !== undefined;
      // What isn't a numbered episode is saved anew with each report from the end, as nothing has
      // to be laid ready behind it.
      if (!isEpisode) await this.progress.saveProgress({ ...report, completed: true }, scope);
      else if (!this.finished.has(key)) {
        // Noted before the wait, or a report that comes in while finish still runs would mark the
        // episode a second time.
        this.finished.add(key);
        await this.finish(request, report, scope).catch((error: unknown) => {
          // The next report tries again.
          this.finished.delete(key);
          throw error;
        });
      }
      return;
    }
    // Who goes back from the end opens the episode again, so reaching the end once more marks it
    // once more.
    this.finished.delete(key);
    // The first 10 seconds make no new row but may change an existing one: a report at 4 seconds
    // is dropped for an unknown title, and goes on to saveProgress for one that has a row.
    const isGlance = position < FIRST_KEPT_MS;
    if (isGlance && !(await this.progress.findByIdentity(identity, scope))) return;
    await this.progress.saveProgress({ ...report, completed: false }, scope);
  }

  /** An episode was seen, or two: some streams hold them in one. */
  private async finish(
    request: PlaybackRequest,
    report: MarkWatchedRequest,
    scope: UserScope,
  ): Promise<void> {
    const { identity } = report;
    // Where one stream holds 1x1 and 1x2, 1x2 is marked first, and the hint is what follows it.
    // The mark of 1x1 then finds a later episode watched and returns early; the other way round it
    // would look up what follows and might lay 1x2 ready.
    const last = { ...report, identity: lastEpisodeOf(request, identity) };
    const hint = nextEpisodeFromRequest(request, last);
    const next = await this.markWatched.call({ ...last, hint }, scope);
    // Compared by reference, so any other object counts as a second episode to mark.
    if (last.identity !== identity) await this.markWatched.call(report, scope);
    // With a hint, no answer means that a later episode was watched already, so nothing has to be
    // put before the hint.
    if (hint && next) await this.lookBetween(request, hint, scope);
  }

  /** What a source lists next may leave out an episode that is there in another version. */
  private async lookBetween(
    present: PlaybackRequest,
    listed: NextEpisodeHint,
    scope: UserScope,
  ): Promise<void> {
    if (nextListedEpisode(present)) return;
    // A failed lookup leaves the listed episode in place. If the source jumps from 1x2 to 1x4 and
    // 1x3 is found, insertNext puts 1x3 in and lets 1x4 go; if 1x4 is found, it changes nothing.
    const found = await this.findNext(present).catch(() => undefined);
    if (!found?.identity) return;
    const { identity, sourceId: lastSourceId, sourceName: lastSourceName } = found;
    const next = { ...listed, identity, lastSourceId, lastSourceName };
    await this.markWatched.insertNext(next, listed, scope);
  }

  /** How long people have watched this stream. */
  private followWatched(key: string, request: PlaybackRequest, position: number): number {
    const { resumePosition = 0 } = request;
    // Another profile, episode, start or session makes a playback of its own.
    const playback = [key, resumePosition, PlaybackRequest.sessionKey(request)].join('|');
    const place = { position, time: this.clock().getTime() };
    return this.watched.follow(playback, resumePosition, place);
  }

  /**
   * Tells what of the stream goes into the row. Before it is accepted, that is the version without
   * keptAt or a choice. Afterwards the moment is added, and the choice if there is one; the id of
   * the candidate goes along only with a choice that was made here or a stream that was itself
   * chosen.
   */
  private async streamOf(
    request: PlaybackRequest,
    identity: ContentIdentity,
    isAccepted: boolean,
  ): Promise<Partial<LastSource>> {
    const { candidateId, version, isChosen, isDoubtful, isStopgap } = request;
    const played = version && { ...version, ...this.circumstancesOf(identity) };
    if (!isAccepted) return { lastVersion: played };
    const choice =
      isDoubtful || (isChosen && !isStopgap)
        ? ({ chosen: 'here' } as const)
        : followed(request, await this.findChoice(titleOf(identity)));
    // The choice is spread last, so a savesData that comes from followed replaces the one of the
    // present ranking.
    return {
      lastCandidateId: choice && (isChosen || choice.chosen === 'here') ? candidateId : undefined,
      lastVersion: played && { ...played, keptAt: this.clock().getTime(), ...choice },
    };
  }
}

/** By then the viewer has stayed with a stream. */
function acceptedAfter({ isChosen, isDoubtful }: PlaybackRequest): number {
  // Doubt is asked first: a doubtful stream takes 60 seconds even when it was chosen, another
  // chosen one 10 seconds, the rest five minutes.
  if (isDoubtful) return NO_MISTAKE_MS;
  return isChosen ? FIRST_KEPT_MS : ACCEPTED_MS;
}

/**
 * The choice that a stream goes on in. Each episode tells it, too: panels are read anew, and other devices know but the
 * ids of streams. What was chosen may have failed before it was kept.
 */
function followed(
  { version: played, isChosen }: PlaybackRequest,
  { version, bond, savesData }: ChosenStream,
): Pick<KeptVersion, 'chosen' | 'savesData'> | undefined {
  if (!played) return undefined;
  // There is no choice to follow, or the stream speaks otherwise. A chosen stream gets here only
  // as a stopgap, since streamOf settles the others itself.
  if (!version || bond === 'unasked' || !speaksAlike(played, version)) {
    return isChosen ? { chosen: 'elsewhere' } : undefined;
  }
  if (bond === 'spoken') return { chosen: 'elsewhere' };
  const { sourceId, seriesId } = version;
  // Two missing series ids would be equal, so the first check keeps streams without one from
  // passing as the same series.
  const isOfSeries = seriesId !== undefined && played.seriesId === seriesId;
  return isOfSeries && played.sourceId === sourceId ? { chosen: 'here', savesData } : undefined;
}

export const playbackProgressRecorderProvider = provider(
  (ref) =>
    new PlaybackProgressRecorder(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(markWatchedAndAdvanceProvider),
      ref.watch(clockProvider),
      (title) => {
        // Read anew whenever a version is described, so it carries the settings of that moment and
        // not those from when the recorder was built.
        const ranking = ref.read(candidateRankingProvider);
        return {
          wantedLanguage: wantedLanguage(ranking),
          savesData: ranking.savesData,
          titleYear: knownTitleYear(ref, title),
        };
      },
      // The app may close at any time: the position matters more.
      (title) => lastChosenAtOnce(ref, title),
      (present) => playNextEpisode(ref, present),
      (request) => ref.read(failedStreamsProvider.notifier).notePlaying(request),
    ),
);

/** The next one that the source of the playback has. */
function nextEpisodeFromRequest(
  { episodes }: PlaybackRequest,
  { identity, snapshot, lastCandidateId, lastVersion }: MarkWatchedRequest,
): NextEpisodeHint | undefined {
  if (identity.seasonNumber === undefined || identity.episodeNumber === undefined) return undefined;
  // The list needn't be in order, and entries without an identity are dropped: behind 1x2, a list
  // of 1x4, 1x3 and 1x1 gives 1x3. With nothing later there is no hint, and MarkWatchedAndAdvance
  // looks the next one up.
  const [next] = episodes
    .flatMap((entry) => (entry.identity ? [{ ...entry, identity: entry.identity }] : []))
    .filter((entry) => compareSeasonEpisode(entry.identity, identity) > 0)
    .toSorted((a, b) => compareSeasonEpisode(a.identity, b.identity));
  // The version goes along to the next episode, but keptAt only with a choice.
  return (
    next && {
      identity: next.identity,
      snapshot: next.mediaInfo ?? snapshot,
      lastSourceId: next.sourceId,
      lastSourceName: next.sourceName,
      // Other devices take it for a choice.
      lastCandidateId: lastVersion && !lastCandidateId ? undefined : next.id,
      lastVersion: lastVersion && {
        ...lastVersion,
        keptAt: lastVersion.chosen && lastVersion.keptAt,
      },
    }
  );
}

function bareSnapshot({ title }: PlaybackRequest, identity: ContentIdentity): ContentSnapshot {
  return { title, provider: identity.provider, mediaType: shownMediaType(identity) };
}
