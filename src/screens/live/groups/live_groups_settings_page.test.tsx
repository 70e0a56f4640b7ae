import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { localProfileSession } from '../../../account/profiles/read_profile_session.ts';
import { startupProfileSyncProvider } from '../../../account/sync/startup_profile_sync.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { userScopeReaderProvider } from '../../../core/session/user_scope.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import type { LiveCatalogDb } from '../../../live/catalog/live_catalog_db.ts';
import { liveCatalogDbProvider } from '../../../live/catalog/live_catalog_db_provider.ts';
import { groupOf } from '../../../live/catalog/testing/channels.ts';
import {
  type LiveGroupPreferencesRepository,
  liveGroupPreferencesRepositoryProvider,
} from '../../../live/groups/live_group_preferences_repository.ts';
import { onPage } from '../../../orvy_design/testing/on_page.tsx';
import {
  asyncProvider,
  override,
  overrideValue,
  type Reader,
} from '../../../platform/providers/providers.ts';
import { useProviders } from '../../../platform/providers/react.tsx';
import { Broadcast } from '../../../platform/streams/broadcast.ts';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { LiveGroupsSettingsPage } from './live_groups_settings_page.tsx';

const { render } = testRoot();

test('whoever is chosen over the page finds their own groups, also those that come a moment later', async () => {
  let providers!: Reader;
  const orders = new Map([['', ['Sport', 'News', 'Film']]]);
  const preferences = {
    changes: new Broadcast<string>(),
    order: async () => orders.get(providers.read(selectedProfileIdProvider) ?? '') ?? [],
    visibilityMap: async () => new Map(),
  } as unknown as LiveGroupPreferencesRepository;
  const groups = async () => ['Film', 'News', 'Sport'].map((name) => groupOf(name));
  let endSync = (): void => undefined;
  const synced = new Promise<undefined>((resolve) => {
    endSync = () => resolve(undefined);
  });
  const overrides = [
    override(
      appSettingsProvider,
      asyncProvider(() => ({}) as AppSettings),
    ),
    override(
      activeSourcesProvider,
      asyncProvider(() => [sourceOf('panel')]),
    ),
    overrideValue(liveCatalogDbProvider, { groups } as unknown as LiveCatalogDb),
    overrideValue(liveGroupPreferencesRepositoryProvider, preferences),
    overrideValue(userScopeReaderProvider, () => synced),
  ];
  function Page() {
    providers = useProviders();
    return <LiveGroupsSettingsPage />;
  }
  render(onPage(<Page />, { surface: 'mobile', overrides }));
  const shown = () => {
    const rows = page.getByRole('switch').elements();
    return rows.map(({ textContent }) => /^[A-Z][a-z]+/.exec(textContent)?.[0]).join();
  };
  await expect.poll(shown).toBe('Sport,News,Film');

  const ben = { id: 'ben', name: 'Ben', avatarKey: '', isProtected: false, isDefault: false };
  providers.read(selectedProfileIdProvider.notifier).select('ben');
  void providers.read(startupProfileSyncProvider.notifier).run(localProfileSession(ben));
  await expect.poll(shown).toBe('Film,News,Sport');
  orders.set('ben', ['News', 'Film', 'Sport']);
  preferences.changes.send('panel');
  endSync();
  await expect.poll(shown).toBe('News,Film,Sport');
});
