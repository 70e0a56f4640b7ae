import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import type { SearchIndexRepository, WantedNumber } from '../search_index_repository.ts';

export interface IncompleteSeries {
  readonly row: SearchIndexEntry;
  readonly seriesId: number;
  /** Some of its episodes were read before. */
  readonly isKnown: boolean;
}

/**
 * The series that were never read, and those that may have the wanted episode by now. Where one has it in
 * another language, that is only likely of those that have the episode before.
 */
export async function findIncomplete(
  index: SearchIndexRepository,
  sourceId: string,
  rows: readonly SearchIndexEntry[],
  wanted: WantedNumber | undefined,
): Promise<IncompleteSeries[]> {
  const ids = rows.map(({ seriesId }) => seriesId).filter((id) => id !== undefined);
  const having = (number?: Partial<WantedNumber>) =>
    index.seriesWithEpisodes(sourceId, ids, number);
  const [known, complete, begun] = await Promise.all([
    having(),
    having(wanted),
    having(wanted && numberBefore(wanted)),
  ]);
  return rows.flatMap((row) => {
    const { seriesId } = row;
    if (seriesId === undefined || complete.has(seriesId)) return [];
    const isKnown = known.has(seriesId);
    const isLikely = !isKnown || complete.size === 0 || begun.has(seriesId);
    return isLikely ? [{ row, seriesId, isKnown }] : [];
  });
}

/** Of a first episode it is any in the season before. */
function numberBefore({ season, episode }: WantedNumber): Partial<WantedNumber> {
  return episode > 1 ? { season, episode: episode - 1 } : { season: season - 1 };
}
