import { readNumber } from '../../platform/database/row_readers.ts';
import type { SqlRow } from '../../platform/host/databases.ts';

/**
 * The languages that rows have which name none themselves: a second look at all of their source has told them. They
 * keep them until the next look, or each reading would write them twice.
 */
export class LanguageGuesses {
  private readonly places = new Map<string, number[]>();

  /** Gives the new row of a source the languages that are stored of it. */
  keep(sourceId: string, row: SqlRow, stored: SqlRow): SqlRow {
    if (!namesNone(row)) return row;
    const { language_code, language_codes, language_multi, language_signal } = stored;
    if (namesNone(stored) && language_codes === language_code) return row;
    const places = this.places.get(sourceId) ?? [];
    this.places.set(sourceId, places);
    places.push(readNumber(stored, 'place') ?? 0);
    return { ...row, language_codes, language_multi, language_signal } as SqlRow;
  }

  /** Where rows are that the next look has to tell of anew. */
  take(sourceId: string): readonly number[] {
    const places = this.places.get(sourceId) ?? [];
    this.places.delete(sourceId);
    return places;
  }
}

function namesNone({ language_signal, language_multi }: SqlRow): boolean {
  return language_signal === 'neutral' && language_multi === 0;
}
