import { requireNonEmptyId } from '../../core/errors/require_non_empty_id.ts';

/** The id of a source: trimmed and never empty. */
export type SourceId = string;

export function sourceIdOf(text: string): SourceId {
  return requireNonEmptyId(text, 'source id');
}
