/*
 * Pins down how answers of the backend become JSON objects or exceptions: which code and message a
 * refusal gets, which bodies count as an object, and that an exception survives being packed and
 * unpacked.
 */
import { expect, test } from 'vitest';
import { packError, unpackError } from '../../platform/host/wire/wire_errors.ts';
import { OrvyApiException } from './orvy_api_exception.ts';
import { apiExceptionFromResponse, parseJsonObject } from './read_answer.ts';

const page = '<h1>Bad Gateway</h1>';

// A missing or null code or message falls back to `HTTP_` with the status and to a fixed wording;
// details that aren't an object are dropped. Where `error` itself is no object, the whole body
// becomes the message.
test.each([
  [
    400,
    '{"error":{"code":"VALIDATION_ERROR","details":["email"]}}',
    { code: 'VALIDATION_ERROR', message: 'Request failed', details: undefined },
  ],
  [
    409,
    '{"error":{"code":"PLAYBACK_CONFLICT","message":"In use","details":{"device":"TV"}}}',
    { code: 'PLAYBACK_CONFLICT', message: 'In use', details: { device: 'TV' } },
  ],
  [404, '{"error":{"code":null}}', { code: 'HTTP_404', message: 'Request failed' }],
  [500, '{"error":"down"}', { code: 'HTTP_500', message: '{"error":"down"}' }],
  [502, page, { code: 'HTTP_502', message: page, details: undefined }],
  [502, '', { code: 'HTTP_502', message: 'Request failed' }],
])('a refusal with %i and %s', (status, body, expected) => {
  expect(apiExceptionFromResponse(status, body)).toMatchObject({ status, ...expected });
});

test.each([
  ['  \n', {}],
  ['{"a":[1]}', { a: [1] }],
])('the answer %j is an object', (body, expected) => {
  expect(parseJsonObject(body)).toEqual(expected);
});

test.each([
  ['[]', 'INVALID_RESPONSE'],
  ['null', 'INVALID_RESPONSE'],
  ['{"access_token":"secret', 'BODY_NOT_JSON'],
])('the answer %s is refused without being quoted', (body, code) => {
  let error: unknown;
  // If nothing is thrown, `error` stays undefined and the match below fails, so a wrongly accepted
  // body can't pass.
  try {
    parseJsonObject(body);
  } catch (reason) {
    error = reason;
  }
  expect(error).toMatchObject({ code });
  // An error of `JSON.parse` can quote its input, here a token.
  expect(String(error)).not.toContain('secret');
});

test('a job that fails on the backend fails with the same exception in the app', () => {
  const sent = new OrvyApiException('NOT_FOUND', 'Gone', { status: 404, details: { id: 'a' } });
  const arrived = unpackError(packError(sent));
  expect(arrived).toBeInstanceOf(OrvyApiException);
  expect(arrived).toMatchObject({ code: 'NOT_FOUND', status: 404, details: { id: 'a' } });
  expect(String(arrived)).toBe('OrvyApiException(NOT_FOUND, Gone)');
});
