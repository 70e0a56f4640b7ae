import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { asyncProvider, family, type Reader } from '../../platform/providers/providers.ts';
import { countryOfSeries } from '../../titles/names/country_in_brackets.ts';
import { isChoice } from '../../watch_state/next_progress.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import type { ProgressLookupKey } from '../../watch_state/playback_progress_statements.ts';
import { type KeptVersion, PlayedVersion } from '../../watch_state/played_version.ts';
import { titleProgressEntriesProvider } from '../../watch_state/title_progress.ts';
import { versionOfEntry } from '../candidates/index_candidate.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { searchIndexLookupProvider } from '../search_index/search_index_providers.ts';
import { wantedLanguage } from './compare_candidates.ts';
import { candidateRankingProvider } from './rank_stream_candidates.ts';

const AT_ONCE_MS = 200;

/** A stream that a title was played from, and the series that it belongs to in its source. */
export interface ChosenStream extends Partial<
  Pick<StreamCandidate, 'id' | 'sourceId' | 'seriesId' | 'country'>
> {
  /** The index doesn't have it: it is an addon's, or its panel was read anew. */
  readonly isGone?: boolean;
  /** What to go on in. */
  readonly version?: PlayedVersion;
  /** How much of that counts; the very stream if nothing else is said. */
  readonly bond?: VersionBond;
  /** It was chosen while every byte counted. */
  readonly savesData?: boolean;
}

/**
 * Of what was chosen on another device its language and kind count. So they do of what started unasked, but only while
 * there is nothing in the viewer's own language.
 */
export type VersionBond = 'spoken' | 'unasked';

/** What people last stayed with in a title, any episode of a series. */
export const lastChosenStreamProvider = family((title: ProgressLookupKey) =>
  asyncProvider<ChosenStream>(
    async (ref) => {
      const wanted = ref.watch(candidateRankingProvider, wantedLanguage);
      const records = await ref.watch(titleProgressEntriesProvider(title).future);
      const { lastCandidateId, lastVersion } = lastingOf(records) ?? {};
      const chosen = await findChosenStream(ref, lastCandidateId, lastVersion);
      // Whoever wishes for another language since means every title.
      const { wantedLanguage: before = wanted, savesData } = lastVersion ?? {};
      if (before === wanted) return { ...chosen, bond: bondOf(lastVersion), savesData };
      const { id, sourceId, seriesId, country } = chosen;
      return { id, sourceId, seriesId, country };
    },
    { auto: true },
  ),
);

/** The same as far as it can be told at once: no film waits for a busy index. */
export function lastChosenAtOnce(
  providers: Reader,
  title: ProgressLookupKey,
): Promise<ChosenStream> {
  const choice = providers.read(lastChosenStreamProvider(title).future);
  return limitWait(providers.read(timerProvider), AT_ONCE_MS, choice).catch(() => ({}));
}

export type WatchedVersion = Pick<ChosenStream, 'version' | 'bond'>;

/** In what people watch a title of the film database. */
export function versionWatched(
  providers: Reader,
  title: Omit<ProgressLookupKey, 'provider'>,
): Promise<WatchedVersion> {
  const last = lastChosenStreamProvider({ ...title, provider: 'tmdb' });
  return providers.read(last.future).catch(() => ({}));
}

/** The language to look for such a title in: the viewer's own, unless they stay with another one. */
export function languageToHear(
  { version, bond }: WatchedVersion,
  own: string | undefined,
): string | undefined {
  return (bond === 'unasked' ? own : undefined) ?? PlayedVersion.languageOf(version) ?? own;
}

/**
 * The last choice by hand; without one what the title was begun in, since a single episode may only have been there in
 * another language.
 */
function lastingOf(records: readonly PlaybackProgressRecord[]): PlaybackProgressRecord | undefined {
  const inOrder = records.toSorted((a, b) => keptAt(a) - keptAt(b));
  return (
    inOrder.findLast(isChoice) ??
    inOrder.find(({ lastVersion }) => lastVersion?.keptAt !== undefined)
  );
}

function bondOf(version: KeptVersion | undefined): VersionBond | undefined {
  if (version?.chosen === 'here') return undefined;
  return version && !version.chosen ? 'unasked' : 'spoken';
}

/** An episode may have been looked at since, without anybody staying. */
function keptAt({ lastVersion, updatedAt }: PlaybackProgressRecord): number {
  return lastVersion?.keptAt ?? updatedAt.getTime();
}

/** The version is looked up where it isn't known, as on another device. */
export async function findChosenStream(
  providers: Reader,
  id = '',
  known?: PlayedVersion,
): Promise<ChosenStream> {
  const entry = await providers.read(searchIndexLookupProvider)(id);
  if (!entry) return { id, isGone: true, version: known };
  const { sourceId, seriesId, seriesTitle } = entry;
  const country = countryOfSeries(seriesTitle);
  return { id, sourceId, seriesId, country, version: known ?? versionOfEntry(entry) };
}
