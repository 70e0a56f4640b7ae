import { useState } from 'react';
import { flushSync } from 'react-dom';
import { expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { localProfileSession } from '../../../account/profiles/read_profile_session.ts';
import { startupProfileSyncProvider } from '../../../account/sync/startup_profile_sync.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { userScopeReaderProvider } from '../../../core/session/user_scope.ts';
import type { AppSettings } from '../../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { KeyValueStore } from '../../../core/storage/key_value_store.ts';
import type { LiveCatalogDb } from '../../../live/catalog/live_catalog_db.ts';
import { liveCatalogDbProvider } from '../../../live/catalog/live_catalog_db_provider.ts';
import { groupOf } from '../../../live/catalog/testing/channels.ts';
import {
  LiveGroupPreferencesRepository,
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
import { testRoot } from '../../../platform/testing/test_root.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { LiveGroupsSettingsPage } from './live_groups_settings_page.tsx';

const { render } = testRoot();

test('whoever is chosen over the page finds their own groups, also those that come a moment later, and what is changed there lasts', async () => {
  let providers!: Reader;
  const preferences = new LiveGroupPreferencesRepository(
    new KeyValueStore({ readAll: async () => ({}), write: async () => {}, remove: async () => {} }),
    async () => {
      const profileId = providers.read(selectedProfileIdProvider);
      return profileId === undefined ? undefined : { accountId: 'home', profileId };
    },
    async () => {},
  );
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
  let reopen!: () => void;
  function App() {
    providers = useProviders();
    const [visit, setVisit] = useState(0);
    reopen = () => flushSync(() => setVisit(visit + 1));
    return <LiveGroupsSettingsPage key={visit} />;
  }
  render(onPage(<App />, { surface: 'mobile', overrides }));
  /** The hidden ones are in brackets. */
  const shown = () => {
    const rows = page.getByRole('switch').elements();
    const names = rows.map((row) => {
      const [name = ''] = /^[A-Z][a-z]+/.exec(row.textContent) ?? [];
      return row.ariaChecked === 'true' ? name : `(${name})`;
    });
    return names.join(' ');
  };
  const hideNews = () => userEvent.click(page.getByRole('switch', { name: 'News' }));
  await expect.poll(shown).toBe('Film News Sport');
  await hideNews();
  await expect.poll(shown).toBe('Film (News) Sport');

  const ben = { id: 'ben', name: 'Ben', avatarKey: '', isProtected: false, isDefault: false };
  providers.read(selectedProfileIdProvider.notifier).select('ben');
  void providers.read(startupProfileSyncProvider.notifier).run(localProfileSession(ben));
  await expect.poll(shown).toBe('Film News Sport');
  await preferences.saveOrder('panel', ['News', 'Film', 'Sport']);
  endSync();
  await expect.poll(shown).toBe('News Film Sport');

  await hideNews();
  await expect.poll(shown).toBe('(News) Film Sport');
  reopen();
  await expect.poll(shown).toBe('(News) Film Sport');
});
