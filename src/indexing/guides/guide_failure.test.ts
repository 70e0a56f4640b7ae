/*
 * Checks which error code a failed guide download gets, and that of these errors only the statuses
 * 403, 410 and 451 block the guide, not a 404.
 */
import { expect, test } from 'vitest';
import { StorageError } from '../../core/storage/guard_storage_call.ts';
import { EpgEmptySnapshotException, GuideHttpError } from '../../live/epg/import/guide_errors.ts';
import { guideFailureOf } from './guide_failure.ts';

test.each([
  [new GuideHttpError(403), 'AUTH_FAILED', true],
  [new GuideHttpError(410), 'NOT_FOUND', true],
  [new GuideHttpError(451), 'HTTP_451', true],
  [new GuideHttpError(404), 'NOT_FOUND', false],
  [new GuideHttpError(503), 'SERVER_ERROR', false],
  [new EpgEmptySnapshotException(), 'INVALID_RESPONSE', false],
  [new DOMException('EPG_STREAM_STALL', 'TimeoutError'), 'TIMEOUT', false],
  [new SyntaxError('The document ends'), 'INVALID_RESPONSE', false],
  [new TypeError('Failed to fetch'), 'NETWORK_ERROR', false],
])('%s of a job means %s', (error, errorCode, blocked) => {
  // Wrapped because the errors come back from a storage job, so the cause must be found through
  // the wrapper.
  expect(guideFailureOf(new StorageError(error))).toEqual({ errorCode, blocked });
});
