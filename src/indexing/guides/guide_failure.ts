import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { errorText } from '../../core/errors/error_text.ts';
import { SourceHttpStatusError } from '../../core/errors/source_exception.ts';
import type { GuideRefreshState } from './guide_refresh_states.ts';

const STATUS = /\bEPG_HTTP_(\d{3})\b/;
/** Forbidden, gone, or kept back by law: asking again changes nothing. */
const LASTING_STATUSES = new Set([403, 410, 451]);

/** What a failed download means. Its errors come back from a job as texts. */
export function guideFailureOf(error: unknown): GuideRefreshState {
  const text = errorText(error);
  const status = Number(STATUS.exec(text)?.[1]);
  if (status) {
    const errorCode = classifySourceError(new SourceHttpStatusError(status));
    return { errorCode, blocked: LASTING_STATUSES.has(status) };
  }
  // What the server sent is no guide.
  const isEmpty = text.includes('EPG_EMPTY');
  return { errorCode: isEmpty ? 'INVALID_RESPONSE' : classifySourceError(error), blocked: false };
}
