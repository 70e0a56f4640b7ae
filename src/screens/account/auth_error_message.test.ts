/*
 * Checks which words authErrorMessage picks for an error in a given form. UNAUTHENTICATED reads
 * differently for 'credentials' and for 'password', which is why the form is part of each row.
 */
import { expect, test } from 'vitest';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { type AuthForm, authErrorMessage } from './auth_error_message.ts';

const texts = lookupOrvyL10n('en');
const { account, errors } = texts;
/**
 * Has the shape of Node's error for a broken connection: a plain Error with a code, not an
 * OrvyApiException.
 */
const lost = Object.assign(new Error('socket hang up'), { code: 'ECONNRESET' });

test.each<[AuthForm, unknown, string]>([
  ['credentials', new OrvyApiException('UNAUTHENTICATED', ''), account.wrongCredentials],
  ['credentials', new OrvyApiException('CONFLICT', ''), account.addressTaken],
  ['credentials', new OrvyApiException('RATE_LIMITED', ''), errors.rateLimited],
  ['credentials', lost, errors.serverUnreachable],
  ['password', new OrvyApiException('UNAUTHENTICATED', ''), account.wrongPassword],
  ['code', new OrvyApiException('VALIDATION_ERROR', ''), account.wrongCode],
])('a form for a %s has words for %o', (form, error, message) => {
  expect(authErrorMessage(texts, error, form)).toBe(message);
});
