import { expect, test } from 'vitest';
import { type AccountSession, accountSessionProvider } from '../../account/auth/account_session.ts';
import { sessionOf } from '../../account/auth/testing/session_of.ts';
import { selectedProfileIdProvider } from './selected_profile_id.ts';
import { asyncProvider, override, ProviderContainer } from '../../platform/providers/providers.ts';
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
    overrides: [override(accountSessionProvider, asyncProvider(restore))],
  });
  const readScope = providers.read(userScopeReaderProvider);
  providers.read(selectedProfileIdProvider.notifier).select(profileId);
  expect(await readScope()).toEqual(scope);
});
