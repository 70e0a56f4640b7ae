/*
 * Puts a made-up session in place of the signed-in one and selects a profile in a fresh container,
 * then compares what the scope reader answers. Ids are trimmed first, so ' anna ' comes out as
 * 'anna', while an account of blanks alone becomes an empty text and counts as none.
 */
import { expect, test } from 'vitest';
import { asyncProvider, override, ProviderContainer } from '../../platform/providers/providers.ts';
import { type AccountSession, signedInSessionProvider } from './account_session.ts';
import { selectedProfileIdProvider } from './selected_profile_id.ts';
import { sessionOf } from './testing/session_of.ts';
import { userScopeReaderProvider } from './user_scope.ts';

const cases: [string, () => Promise<AccountSession | undefined>, string | undefined, unknown][] = [
  [
    'waits for the session that is being restored',
    async () => sessionOf(' anna '),
    'kids',
    { accountId: 'anna', profileId: 'kids' },
  ],
  ['is none without a profile', async () => sessionOf('anna'), undefined, undefined],
  ['is none for a blank account', async () => sessionOf('  '), 'kids', undefined],
  ['is none for a guest', async () => undefined, 'kids', undefined],
  ['is none when the session failed', () => Promise.reject(new Error('away')), 'kids', undefined],
];

test.each(cases)('the scope %s', async (_, restore, profileId, scope) => {
  const providers = new ProviderContainer({
    overrides: [override(signedInSessionProvider, asyncProvider(restore))],
  });
  const readScope = providers.read(userScopeReaderProvider);
  // Comes after the reader was obtained: the reader looks the profile up when it is called, not
  // when it is made.
  providers.read(selectedProfileIdProvider.notifier).select(profileId);
  expect(await readScope()).toEqual(scope);
});
