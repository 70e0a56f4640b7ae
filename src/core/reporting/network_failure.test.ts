/*
 * Sets failures of the network beside others that look much like them, and checks that
 * isNetworkFailure tells them apart.
 */
import { expect, test } from 'vitest';
import { isNetworkFailure } from './network_failure.ts';

/**
 * Without a code the property is absent: Object.assign ignores false.
 */
function failure(message: string, code?: string): Error {
  return Object.assign(new Error(message), code !== undefined && { code });
}

// 'errno = 71' must not pass for 7. 'TIMEOUT' is no connection code, so there the message decides,
// and a bare 'fetch failed' is judged by its cause.
test.each<[boolean, unknown]>([
  [true, 'OS Error: no name, errno = 7'],
  [false, 'OS Error: no such file, errno = 71'],
  [true, failure('getaddrinfo EAI_AGAIN h.test', 'EAI_AGAIN')],
  [true, failure('socket hang up', 'ECONNRESET')],
  [true, failure('Connecting took longer than 10000 ms.', 'TIMEOUT')],
  [false, failure('The answer took longer than 10000 ms.', 'TIMEOUT')],
  [true, new Error('The list failed: connect ECONNREFUSED 10.0.0.7:80')],
  [true, new TypeError('fetch failed', { cause: failure('x', 'ECONNREFUSED') })],
  [false, new TypeError('fetch failed', { cause: failure('expired', 'CERT_HAS_EXPIRED') })],
  [
    false,
    failure(
      'Client network socket disconnected before secure TLS connection was established',
      'ECONNRESET',
    ),
  ],
  [false, failure('The connection to the host is lost', 'HOST_LOST')],
])('a network failure (%s): %s', (expected, error) => {
  expect(isNetworkFailure(error)).toBe(expected);
});
