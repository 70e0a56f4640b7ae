/*
 * Runs the report of accepted terms against a real preferences store in a temporary folder and a
 * mocked backend call. The order of the calls matters, as each builds on what the earlier ones
 * stored.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createPreferences } from '../../../host/preferences/preferences.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { type LegalApi, legalApiProvider } from './legal_api.ts';
import { reportLegalAcceptance } from './report_legal_acceptance.ts';

test('the backend hears once for each account that the terms are accepted', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  onTestFinished(() => void vi.restoreAllMocks());
  const store = new KeyValueStore(await createPreferences(await temporaryFolder()));
  const recordAcceptance = vi.fn<LegalApi['recordAcceptance']>(async () => undefined);
  const container = new ProviderContainer({
    overrides: [
      overrideValue(keyValueStoreProvider, store),
      overrideValue(legalApiProvider, { recordAcceptance } as Partial<LegalApi> as LegalApi),
    ],
  });

  // Without the third argument the app settings decide, and in a fresh store nothing is accepted
  // yet.
  await reportLegalAcceptance(container, 'anna');
  expect(recordAcceptance).not.toHaveBeenCalled();

  recordAcceptance.mockRejectedValueOnce(new Error('offline'));
  await reportLegalAcceptance(container, 'anna', true);
  await reportLegalAcceptance(container, 'anna', true);
  await reportLegalAcceptance(container, 'anna', true);
  // Three reports make two calls: the first fails and stores nothing, the second succeeds and
  // stores the version, the third finds it there.
  expect(recordAcceptance.mock.calls).toEqual([['2026-09-30'], ['2026-09-30']]);
  await reportLegalAcceptance(container, 'bert', true);
  expect(recordAcceptance).toHaveBeenCalledTimes(3);
});
