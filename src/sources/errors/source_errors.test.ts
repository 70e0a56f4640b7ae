/*
 * Checks what becomes of a source error after it is thrown. It must survive the packing used for
 * jobs and still get the right code for its kind of source, its text must be shortened and cleared
 * of secrets, its report must not name the server, and its notice must read properly in English
 * and French. Apart from the spied reporting function, the tests work on plain values and keep no
 * state between them.
 */
import { expect, test, vi } from 'vitest';
import {
  SourceAccountExpiredError,
  SourceAuthRejectedError,
  SourceConfigError,
  SourceException,
  SourceHttpStatusError,
  XtreamResponseError,
} from '../../core/errors/source_exception.ts';
import type { AppNotification } from '../../core/notifications/app_notification_queue.ts';
import * as reports from '../../core/reporting/report_handled_error.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { packError, unpackError } from '../../platform/host/wire/wire_errors.ts';
import { reportSourceFailure, SourceErrorReport } from './report_source_failure.ts';
import { shortErrorText } from './short_error_text.ts';
import { showSourceErrorNotification } from './show_source_error_notification.ts';
import { sourceErrorCodeFor } from './source_error_code_for.ts';

// With `spy` the real function still runs while its calls are recorded, which lets the report test
// read the arguments.
vi.mock(import('../../core/reporting/report_handled_error.ts'), { spy: true });

// The second column is the code for an Xtream source, the third the code for a playlist. They
// differ where the address itself is the credential: 401, 410 and a refused login all become
// LINK_REJECTED for a playlist.
test.each<[SourceException, string, string]>([
  [new SourceHttpStatusError(429, { retryAfterMs: 5000 }), 'CONNECTION_LIMIT', 'CONNECTION_LIMIT'],
  [new SourceHttpStatusError(401), 'AUTH_FAILED', 'LINK_REJECTED'],
  [new SourceHttpStatusError(410), 'NOT_FOUND', 'LINK_REJECTED'],
  [new SourceAuthRejectedError(), 'AUTH_FAILED', 'LINK_REJECTED'],
  [new SourceAccountExpiredError(), 'ACCOUNT_EXPIRED', 'ACCOUNT_EXPIRED'],
  [new SourceConfigError(), 'INVALID_SOURCE', 'INVALID_SOURCE'],
  [new XtreamResponseError('Odd'), 'INVALID_RESPONSE', 'INVALID_RESPONSE'],
  [new SourceException('EMPTY_PLAYLIST', 'Nothing'), 'EMPTY_PLAYLIST', 'EMPTY_PLAYLIST'],
])('%s means the same after a job', (error, code, codeOfPlaylist) => {
  // The trip through JSON proves that the packed form is plain data: a class instance or a
  // function in it would be lost here, and the comparisons below would show it.
  const arrived = unpackError(JSON.parse(JSON.stringify(packError(error))) as never);
  expect(arrived).toBeInstanceOf(error.constructor);
  expect(packError(arrived)).toEqual(packError(error));
  expect(String(arrived)).toBe(String(error));
  expect(sourceErrorCodeFor(arrived, 'xtream')).toBe(code);
  expect(sourceErrorCodeFor(arrived, 'm3u')).toBe(codeOfPlaylist);
});

test('the short text of an error is cut and holds no secrets', () => {
  // 400 characters are the longest text that stays whole. Beyond that the first 400 are kept and
  // an ellipsis follows, which makes 401.
  expect(shortErrorText(new Error('x'.repeat(400)))).toBe('x'.repeat(400));
  expect(shortErrorText(new Error('x'.repeat(1000)))).toBe(`${'x'.repeat(400)}…`);
  expect(shortErrorText(new Error(' refused: password=hunter2 '))).toBe('refused: password=***');
});

test('a report names the kind and the code, not the server', () => {
  const failure = { operation: 'index', kind: 'xtream', code: 'TIMEOUT' } as const;
  reportSourceFailure({ ...failure, detail: 'late: http://tv.test/x' });
  const [report, details] = vi.mocked(reports.reportHandledError).mock.lastCall!;
  expect(report).toBeInstanceOf(SourceErrorReport);
  expect(String(report)).toMatch(/^Source index failed \(xtream, TIMEOUT\): late: /);
  // The detail above contains the host on purpose: scrubbing must take it out and leave the "late:
  // " before it.
  expect(String(report)).not.toContain('tv.test');
  expect(details).toEqual({
    tags: { error_origin: 'source_index', source_type: 'xtream', source_error_code: 'TIMEOUT' },
    fingerprint: ['source', 'index', 'xtream', 'TIMEOUT'],
  });
});

// The spaces around TIMEOUT are deliberate: the code must still find its message. An undefined
// code must lead to the general one.
test.each([
  ['en', ' TIMEOUT ', 'Source "Home" unavailable', 'took too long to respond'],
  ['fr', undefined, 'Source « Home » indisponible', 'La lecture de cette source a échoué'],
] as const)('people read in %s that a source is unavailable', (locale, code, title, message) => {
  const shown: AppNotification[] = [];
  const queue = { show: (notice: AppNotification) => void shown.push(notice) };
  showSourceErrorNotification(queue, { code, sourceId: 's1', sourceName: 'Home' });
  const [notice] = shown;
  expect(notice).toMatchObject({ id: 'source-error:s1', kind: 'error', durationMs: 7000 });
  expect(notice!.titleBuilder?.(lookupOrvyL10n(locale))).toBe(title);
  expect(notice!.messageBuilder?.(lookupOrvyL10n(locale))).toContain(message);
});
