/*
 * Checks when the acceptance of the terms is passed on to the backend, with a real key-value store
 * in a temporary folder and a mocked API. The store is shared by all calls, so what one call
 * remembers decides whether the next one sends anything.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import { createPreferences } from '../../../host/preferences/preferences.ts';
import { override, provider, ProviderContainer } from '../../platform/providers/providers.ts';
import { KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { type LegalApi, legalApiProvider } from './legal_api.ts';
import { reportLegalAcceptance } from './report_legal_acceptance.ts';

test('the backend hears once for each account that the terms are accepted', async () => {
  // Keeps the failure provoked below out of the test's output.
  vi.spyOn(console, 'error').mockReturnValue();
  const folder = await mkdtemp(join(tmpdir(), 'orvy-legal-'));
  const store = new KeyValueStore(await createPreferences(folder));
  const recordAcceptance = vi.fn<LegalApi['recordAcceptance']>(async () => undefined);
  const container = new ProviderContainer({
    overrides: [
      override(
        keyValueStoreProvider,
        provider(() => store),
      ),
      override(
        legalApiProvider,
        provider(() => ({ recordAcceptance }) as unknown as LegalApi),
      ),
    ],
  });

  await reportLegalAcceptance(container, 'anna');
  // Without the third argument nothing counts as accepted, so nothing is sent.
  expect(recordAcceptance).not.toHaveBeenCalled();

  // The first report fails and is not remembered, the second gets through, and the third finds it
  // done: three calls, two requests.
  recordAcceptance.mockRejectedValueOnce(new Error('offline'));
  await reportLegalAcceptance(container, 'anna', true);
  await reportLegalAcceptance(container, 'anna', true);
  await reportLegalAcceptance(container, 'anna', true);
  expect(recordAcceptance.mock.calls).toEqual([['2026-09-30'], ['2026-09-30']]);
  await reportLegalAcceptance(container, 'bert', true);
  // Bert's account has its own mark, so Anna's success does not spare his request.
  expect(recordAcceptance).toHaveBeenCalledTimes(3);

  vi.restoreAllMocks();
  await rm(folder, { recursive: true });
});
