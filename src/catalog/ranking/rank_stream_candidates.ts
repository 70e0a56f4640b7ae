import { clockProvider } from '../../core/environment/clock.ts';
import { connectivityProvider } from '../../core/environment/connectivity.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { provider, type Ref, sameValue } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { ownLanguageProvider } from '../../titles/language/viewer_language.ts';
import { isSure, matchRank, mayBeNotice, readinessRank } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { StreamCandidateList } from '../candidates/stream_candidate_list.ts';
import { presentStreamProvider } from '../playback/present_stream.ts';
import type { ChosenStream } from './chosen_stream.ts';
import {
  type CandidateRanking,
  compareStreamCandidates,
  isOfWatchedSeries,
  matchesLanguage,
} from './compare_candidates.ts';
import { distanceFromChosen } from './distance_from_chosen.ts';
import { failedStreamsProvider } from './failed_streams.ts';
import type { KnownFailure } from './known_failures.ts';
import { isWrittenAs } from './likeness.ts';
import { putFailedLast } from './put_failed_last.ts';
import { rankingRulesFor, savesMobileData } from './ranking_rules.ts';
import { readSourcesAmong } from './read_sources.ts';

const NONE_KNOWN: readonly KnownFailure[] = [];

/** As the settings, the device, its network and the sources are now. What is still loading counts as unknown. */
export const candidateRankingProvider = provider<CandidateRanking>(
  (ref) => {
    const surroundings = [
      ref.watch(appSettingsProvider, ({ value }) => value),
      ref.watch(surfaceDetectionProvider, ({ value }) => value),
      ref.watch(connectivityProvider, ({ value }) => value ?? []),
    ] as const;
    return {
      rules: rankingRulesFor(...surroundings),
      savesData: savesMobileData(...surroundings),
      locale: ref.watch(ownLanguageProvider),
      priorities: new Map(
        ref.watch(sourcesNotifierProvider, ({ value = [] }) =>
          value.map(({ id, sortOrder }) => [id, sortOrder] as const),
        ),
      ),
      failures: {
        known: failuresKnownNow(ref),
        sources: ref.watch(sourcesNotifierProvider, ({ value = [] }) => readSourcesAmong(value)),
        now: ref.watch(clockProvider),
      },
    };
  },
  { equals: sameValue },
);

/** What has failed before the present stream counts at once: the next episode is looked for before that has played long. */
function failuresKnownNow(ref: Ref): readonly KnownFailure[] {
  const known = ref.watch(failedStreamsProvider, ({ value = NONE_KNOWN }) => value);
  const present = ref.watch(presentStreamProvider);
  return present ? ref.read(failedStreamsProvider.notifier).knownBefore(present) : known;
}

/** The order in which streams are offered, knowing what the title was played from before. */
export function rankStreamCandidates(
  candidates: readonly StreamCandidate[],
  ranking: CandidateRanking,
  chosen?: ChosenStream,
): StreamCandidateList {
  const isOfChosen = chosenAmong(chosen);
  const ofSeries = candidates.filter(isOfChosen);
  // Beside "Ghosts (US)" the one without a country may be its namesake.
  const ofCountry = ofSeries.filter(({ country }) => country === chosen?.country);
  const wereChosen = new Set(ofCountry.length > 0 ? ofCountry : ofSeries);
  const marked = candidates.map((candidate) =>
    wereChosen.has(candidate) || isOfBegun(candidate, chosen)
      ? { ...candidate, wasChosen: true }
      : candidate,
  );
  const distanceOf = distanceFromChosen(marked, ranking, chosen);
  const distances = new Map(marked.map((candidate) => [candidate, distanceOf(candidate)]));
  const distance = (candidate: StreamCandidate): number => distances.get(candidate) ?? 0;
  const sorted = marked.toSorted(
    (a, b) =>
      readinessRank(a) - readinessRank(b) ||
      distance(a) - distance(b) ||
      compareStreamCandidates(a, b, ranking),
  );
  return new StreamCandidateList(putFailedLast(sorted, ranking));
}

/** What was chosen, and what belongs to the same series of the same source. */
function chosenAmong({ id, sourceId, seriesId, version }: ChosenStream = {}): (
  candidate: StreamCandidate,
) => boolean {
  const isWrittenSo = version ? isWrittenAs(version) : () => false;
  return (candidate) => {
    const isOfSource = candidate.sourceId === (sourceId ?? version?.sourceId);
    // Addons call their streams by their places, where another one may stand by now.
    if (candidate.offer) return isOfSource && isWrittenSo(candidate);
    const isOfSeries = seriesId !== undefined && candidate.seriesId === seriesId && isOfSource;
    return candidate.id === id || isOfSeries;
  };
}

/**
 * It belongs to the series that was begun, of which only the version is known. Playlists may have given its number to
 * another one since, so that this makes nothing surer.
 */
function isOfBegun(
  candidate: StreamCandidate,
  { isGone = false, version }: ChosenStream = {},
): boolean {
  const isOfSeries =
    version?.seriesId !== undefined &&
    candidate.seriesId === version.seriesId &&
    candidate.sourceId === version.sourceId;
  return isGone && isOfSeries && isSure(candidate);
}

interface PresentStream {
  readonly language?: string;
  readonly sourceId?: string;
}

/** Goes on in the language and then in the source of what plays, as long as it is surely the title or its own series. */
export function prioritize(
  { candidates }: StreamCandidateList,
  { language, sourceId }: PresentStream,
  ranking: CandidateRanking,
): StreamCandidateList {
  const doubt = (candidate: StreamCandidate): number =>
    isOfWatchedSeries(candidate) ? 0 : matchRank(candidate);
  const distance = (candidate: StreamCandidate): number =>
    4 * doubt(candidate) +
    (language === undefined || matchesLanguage(candidate, language) ? 0 : 2) +
    (sourceId === undefined || (candidate.sourceId === sourceId && !mayBeNotice(candidate))
      ? 0
      : 1) +
    // Of two series with one name the one that plays. Addons know none, and call streams by their places.
    (candidate.wasChosen || candidate.seriesId === undefined ? 0 : 0.5);
  const sorted = candidates.toSorted(
    (a, b) => readinessRank(a) - readinessRank(b) || distance(a) - distance(b),
  );
  return new StreamCandidateList(putFailedLast(sorted, ranking));
}
