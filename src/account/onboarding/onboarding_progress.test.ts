/*
 * Checks which onboarding progress the app shows for what the preferences hold, and that finishing
 * as a guest outlasts a restart and is queued for the account's other devices. `startApp` builds a
 * container over the folder of the running test, so a second call stands for a restart. The sync
 * queue is replaced by an array, so the tests see what would be sent without a backend.
 */
import { beforeEach, expect, test } from 'vitest';
import { createPreferences } from '../../../host/preferences/preferences.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { queueSyncOpProvider, type SyncChange } from '../../core/outbox/queue_sync_op.ts';
import { KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { onboardingProgressProvider } from './onboarding_progress_notifier.ts';

let folder: string;
let queued: SyncChange[];

beforeEach(async () => {
  folder = await temporaryFolder();
  queued = [];
});

/** The app after a start, over what is on disk. */
async function startApp(stored: Record<string, string> = {}): Promise<ProviderContainer> {
  const preferences = await createPreferences(folder);
  for (const [key, value] of Object.entries(stored)) await preferences.write(key, value);
  return new ProviderContainer({
    overrides: [
      overrideValue(keyValueStoreProvider, new KeyValueStore(preferences)),
      overrideValue(queueSyncOpProvider, async (change) => void queued.push(change)),
    ],
  });
}

// The broken rows fall back field by field: "byMail" is no known flow path and "yes" isn't `true`,
// so both count as nothing done, as does JSON that is cut off. In the last row only `completed` is
// taken over from the earlier key; its step is ignored.
test.each<[Record<string, string>, string, boolean]>([
  [{}, 'none', false],
  [{ 'onboarding.progress.v2': '{"flowPath":"signUp","completed":true}' }, 'signUp', true],
  [{ 'onboarding.progress.v2': '{"flowPath":"byMail","completed":"yes"}' }, 'none', false],
  [{ 'onboarding.progress.v2': '{"flowPa' }, 'none', false],
  [{ 'onboarding.progress.v1': '{"step":4,"completed":true}' }, 'none', true],
])('with %o on disk a newcomer stands at %s, through: %s', async (stored, flowPath, completed) => {
  const app = await startApp(stored);
  expect(await app.read(onboardingProgressProvider).future).toMatchObject({ flowPath, completed });
});

test('who is through stays so, on the other devices of the account too', async () => {
  const app = await startApp();
  await app.read(onboardingProgressProvider).future;
  await app.read(onboardingProgressProvider.notifier).completeOnboarding('guest');
  const progress = {
    flowPath: 'guest',
    sourcesVisited: false,
    profilesVisited: false,
    completed: true,
  };
  // The second container shares only the folder with the first, so this value must come from disk.
  expect(await (await startApp()).read(onboardingProgressProvider).future).toEqual(progress);
  // The array's length is compared too: a second queued change would fail here.
  expect(queued).toMatchObject([
    { entity: 'accountFlag', action: 'put', data: { value: progress } },
  ]);
});
