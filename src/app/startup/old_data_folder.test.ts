/*
 * Starts a host on a copy of a stored data folder and reads it back through the app's own
 * providers: onboarding, settings, sources, live history and group preferences. Only the host is
 * put in place by the test, so a change to a storage key, a table or an upgrade step that loses
 * old data shows up here.
 */
import { cp } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { createHost } from '../../../host/create_host.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { onboardingProgressProvider } from '../../account/onboarding/onboarding_progress_notifier.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { liveHistoryRepositoryProvider } from '../../live/history/live_history_repository.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';

test('what a guest saved in an early version is all there', async () => {
  // Set before the host starts, so that the result doesn't depend on a session bus of the machine
  // that runs the test.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  const dataFolder = await temporaryFolder();
  // Written by that version itself.
  const old = join(import.meta.dirname, 'testing/old_data_folder');
  // The host works on a copy, since opening the data may change it; the stored folder must stay as
  // the old version left it.
  await cp(old, dataFolder, { recursive: true });
  const host = await createHost({ dataFolder });
  onTestFinished(async () => {
    vi.unstubAllEnvs();
    await host.close();
  });
  const app = new ProviderContainer({ overrides: [overrideValue(hostProvider, host)] });

  expect(await app.read(onboardingProgressProvider).future).toMatchObject({ completed: true });
  // Compares only the fields named here, so a setting added later doesn't break the test.
  expect(await app.read(appSettingsProvider).future).toMatchObject({
    localeOverride: 'fr',
    legalAccepted: true,
    crashReports: false,
    preferredAudioLanguageCode: 'en',
    nextEpisodeTiming: 'beforeEnd',
    defaultVideoFit: 'zoom',
    userAgent: 'VLC/3.0',
    epgGuides: [{ id: 'usr_1', label: 'Mon guide' }],
  });
  const sources = await app.read(sourcesRepositoryProvider).listSources();
  // The order counts, too, and the inactive source must still be listed.
  expect(sources.map(({ name, isActive }) => [name, isActive])).toEqual([
    ['Salon', true],
    ['Ma liste', true],
    ['Addon', false],
  ]);
  expect(sources[0]?.configValues).toMatchObject({ username: 'anna', password: 'lamp' });
  const history = app.read(liveHistoryRepositoryProvider);
  expect((await history.loadLastChannel())?.channelName).toBe('Evening Cinema');
  // Both channels occur under two sources, so the source's name is needed to tell the rows apart.
  // Four rows show that history isn't merged by channel name.
  const recent = (await history.recentZapHistory()).map(
    ({ channelName, sourceName }) => `${channelName}, ${sourceName}`,
  );
  expect(recent).toEqual([
    'Evening Cinema, Ma liste',
    'Ciné Lanterne, Ma liste',
    'Ciné Lanterne, Salon',
    'Evening Cinema, Salon',
  ]);
  const groups = app.read(liveGroupPreferencesRepositoryProvider);
  // Spread into pairs, the map must hold this one entry and no other.
  expect([...(await groups.visibilityMap('panel'))]).toEqual([['4', false]]);
});
