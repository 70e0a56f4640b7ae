import { SourceRecord } from '../records/source_record.ts';

/** A source that a test needs, with sensible values for all it doesn't name. */
export function sourceOf(id: string, fields: Partial<SourceRecord> = {}): SourceRecord {
  return { ...SourceRecord.fromJson({ id, name: id, type: 'xtream', isActive: true }), ...fields };
}
