import { provider } from '../../platform/providers/providers.ts';
import { type SourceId, sourceIdOf } from '../records/source_id.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { sourcesRepositoryProvider } from './sources_repository.ts';

export interface GetSourceResult {
  readonly record: SourceRecord;
  readonly sourceId: SourceId;
}

/** Looks a source up; an empty id is an error, an unknown one gives none. */
export type GetSource = (id: string) => Promise<GetSourceResult | undefined>;

export const getSourceProvider = provider<GetSource>((ref) => async (id) => {
  const record = await ref.read(sourcesRepositoryProvider).findById(sourceIdOf(id));
  return record && { record, sourceId: sourceIdOf(record.id) };
});
