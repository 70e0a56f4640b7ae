/*
 * Holds a table of errors against both classifiers at once. Each row says whether the error means
 * that the backend is away, that it refused the session, or neither.
 */
import { expect, test } from 'vitest';
import { clientError, OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { apiExceptionFromResponse } from '../../core/backend/read_answer.ts';
import { BodyError } from '../../platform/http/read_body.ts';
import { isServerAwayError, isSessionRefusedError } from './server_errors.ts';

/**
 * The default code matters: a 5xx status counts as away only with the code HTTP_ plus that status.
 * So 502 is away, while 503 with INTERNAL_ERROR is an answer of the backend itself.
 */
const refusal = (status: number, code = `HTTP_${status}`) =>
  new OrvyApiException(code, 'Request failed', { status });
const failure = (code: string) => Object.assign(new Error('failed'), { code });

test.each<[unknown, 'away' | 'refused' | undefined]>([
  [failure('ECONNREFUSED'), 'away'],
  [failure('CERT_HAS_EXPIRED'), 'away'],
  [new DOMException('The answer took too long', 'TimeoutError'), 'away'],
  [refusal(502), 'away'],
  [clientError('REFRESH_BACKOFF', 'Later'), 'away'],
  [apiExceptionFromResponse(403, '<html>'), 'away'],
  [apiExceptionFromResponse(401, 'Unauthorized'), 'refused'],
  [apiExceptionFromResponse(404, '<html>'), undefined],
  [refusal(503, 'INTERNAL_ERROR'), undefined],
  [refusal(404), undefined],
  [clientError('SESSION_REPLACED', 'Changed'), undefined],
  [new BodyError('BODY_NOT_JSON', 'The answer is not JSON.'), undefined],
  [new DOMException('Nobody waits', 'AbortError'), undefined],
  [refusal(403, 'UNAUTHENTICATED'), 'refused'],
  [clientError('UNAUTHENTICATED', 'Missing session'), 'refused'],
])('%s', (error, meaning) => {
  // Comparing both results together also proves that no row is taken for both.
  expect([isServerAwayError(error), isSessionRefusedError(error)]).toEqual([
    meaning === 'away',
    meaning === 'refused',
  ]);
});
