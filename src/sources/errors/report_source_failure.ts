/*
 * Turns a failed validation or indexing of a source into a handled error for crash reporting. The
 * detail is scrubbed while the message is built, and operation, kind and code also travel as tags
 * and fingerprint.
 */
import { scrubText } from '../../core/reporting/redaction/scrub_text.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { SourceKind } from '../records/source_kind.ts';

export interface SourceFailure {
  readonly operation: 'validation' | 'index';
  readonly kind: SourceKind;
  readonly code: string;
  /** The short error text. */
  readonly detail?: string;
}

/** What crash reporting hears of a source that failed: neither its address nor its name. */
export class SourceErrorReport extends Error {
  override readonly name = 'SourceErrorReport';

  constructor({ operation, kind, code, detail }: SourceFailure) {
    const suffix = detail === undefined ? '' : `: ${scrubText(detail)}`;
    super(`Source ${operation} failed (${kind}, ${code})${suffix}`);
  }

  /**
   * The inherited method would put the name in front, as in "SourceErrorReport: Source index
   * failed (…)".
   */
  override toString(): string {
    return this.message;
  }
}

export function reportSourceFailure(failure: SourceFailure): void {
  const { operation, kind, code } = failure;
  // The detail stays out of the fingerprint, so failures that differ only in their text can be
  // grouped.
  reportHandledError(new SourceErrorReport(failure), {
    tags: {
      error_origin: `source_${operation}`,
      source_type: kind,
      source_error_code: code,
    },
    fingerprint: ['source', operation, kind, code],
  });
}
