import type { Reader } from '../../platform/providers/providers.ts';
import { type ContentIdentity, titleOf } from '../../watch_state/content_identity.ts';
import { PlayedVersion, speaksAlike } from '../../watch_state/played_version.ts';
import { isSure } from '../candidates/match_rank.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { StreamCandidateList } from '../candidates/stream_candidate_list.ts';
import type { PlaybackRequest } from '../playback/playback_request.ts';
import {
  type ChosenStream,
  findChosenStream,
  lastChosenAtOnce,
  lastChosenStreamProvider,
} from '../ranking/chosen_stream.ts';
import {
  type CandidateRanking,
  isHeardIn,
  matchesLanguage,
  wantedLanguage,
} from '../ranking/compare_candidates.ts';
import { withoutFailuresOf } from '../ranking/known_failures.ts';
import {
  candidateRankingProvider,
  prioritize,
  rankStreamCandidates,
} from '../ranking/rank_stream_candidates.ts';

export type EpisodeRequest = PlaybackRequest & { readonly identity: ContentIdentity };

interface EpisodeStreams {
  readonly ranked: StreamCandidateList;
  /** The best one isn't what the viewer would have. */
  readonly isStopgap: boolean;
}

/** Whether an episode that starts unasked would rather play in another version. */
export async function startsAsStopgap(
  providers: Reader,
  episode: ContentIdentity,
  candidate: StreamCandidate,
): Promise<boolean> {
  const chosen = await lastChosenAtOnce(providers, titleOf(episode));
  const version = StreamCandidate.version(candidate);
  // Many sources tell no language: as long as that is all there was, nothing better is to be expected.
  const isUsual = version.language === '' && speaksAlike(version, chosen.version ?? version);
  return !isUsual && !isWanted(candidate, providers.read(candidateRankingProvider), chosen);
}

/** The streams of another episode: as the present one plays if possible, unless the viewer would rather have another. */
export async function rankAround(
  providers: Reader,
  present: EpisodeRequest,
  candidates: readonly StreamCandidate[],
): Promise<EpisodeStreams> {
  const { failures, ...wishes } = providers.read(candidateRankingProvider);
  // It may have failed before, and have yet to show that it plays again.
  const known = withoutFailuresOf(present, failures?.known ?? []);
  const ranking = { ...wishes, failures: failures && { ...failures, known } };
  const playing = await findChosenStream(providers, present.candidateId, present.version);
  const chosen = present.isChosen ? playing : await findLastChosen(providers, present.identity);
  const isOfAddon = candidates.some(
    ({ offer, sourceId }) => offer && sourceId === chosen.version?.sourceId,
  );
  // Where nobody chose, a single episode may only have lacked what the addon has of the others.
  const model = isOfAddon && chosen.bond === 'unasked' ? { ...chosen, bond: undefined } : playing;
  const isBestWanted = ({ recommended }: StreamCandidateList): boolean =>
    recommended !== undefined && isWanted(recommended, ranking, chosen);
  const alike = prioritize(
    rankStreamCandidates(candidates, ranking, model),
    { language: languageOf(present), sourceId: present.sourceId },
    ranking,
  );
  const isUsual =
    !present.isStopgap &&
    speaksAs(alike, present.version) &&
    (!present.isChosen || looksAs(alike.recommended, present.version));
  if (isBestWanted(alike) || isUsual) return { ranked: alike, isStopgap: false };
  const anew = rankStreamCandidates(candidates, ranking, chosen);
  if (isBestWanted(anew)) return { ranked: anew, isStopgap: false };
  // A series that isn't there in the viewer's language goes on in the one that it was begun in.
  const begun = chosen.version ?? present.version;
  const orders = [alike, anew];
  const asBegun =
    orders.find((ranked) => speaksAs(ranked, begun) && looksAs(ranked.recommended, begun)) ??
    orders.find((ranked) => speaksAs(ranked, begun)) ??
    orders.find((ranked) => isIn(ranked, PlayedVersion.languageOf(begun)));
  return { ranked: asBegun ?? (isOnlyAlike(alike) ? alike : anew), isStopgap: true };
}

function speaksAs({ recommended }: StreamCandidateList, version?: PlayedVersion): boolean {
  if (!recommended || !version) return false;
  return speaksAlike(StreamCandidate.version(recommended), version);
}

/**
 * Of an addon's streams people choose the picture, too, which a single episode may lack. One that a source lacks plays
 * from an addon, but those after it don't.
 */
function looksAs(candidate?: StreamCandidate, version: Partial<PlayedVersion> = {}): boolean {
  const { quality, sourceId } = version;
  if (quality !== undefined && candidate?.qualityLabel !== quality) return false;
  return !candidate?.offer || candidate.sourceId === sourceId;
}

function isIn({ recommended }: StreamCandidateList, language: string | undefined): boolean {
  return recommended !== undefined && matchesLanguage(recommended, language);
}

/** It may be another title, and comes first since its series plays. */
function isOnlyAlike({ recommended }: StreamCandidateList): boolean {
  return recommended !== undefined && !isSure({ ...recommended, wasChosen: false });
}

/** The only one that a stream has, as far as is known. */
export function languageOf({ version, languageHint }: PlaybackRequest): string | undefined {
  return PlayedVersion.languageOf(version) ?? languageHint;
}

function findLastChosen(providers: Reader, episode: ContentIdentity): Promise<ChosenStream> {
  return providers.read(lastChosenStreamProvider(titleOf(episode)).future).catch(() => ({}));
}

/** It is the version that was chosen or, if none was, in the viewer's language. */
function isWanted(
  candidate: StreamCandidate,
  ranking: CandidateRanking,
  { version, bond }: ChosenStream,
): boolean {
  const wanted = wantedLanguage(ranking);
  const isBound = bond !== 'unasked' || wanted === undefined;
  if (version && isBound) {
    const isAlike = speaksAlike(StreamCandidate.version(candidate), version);
    return isAlike && (bond !== undefined || looksAs(candidate, version));
  }
  return wanted === undefined || isHeardIn(candidate, wanted);
}
