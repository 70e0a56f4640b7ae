/*
 * Runs the settings page in a browser over real preferences, while storage, catalogue and the end
 * of the sync are in the test's hands. openPage builds all this and returns the controls for it.
 * The tests read the page as one string from shown(), and poll it because the rows follow a change
 * later. The order of steps matters: the preferences ask for the chosen profile when they need it,
 * not when they are made.
 */
import { useState } from 'react';
import { flushSync } from 'react-dom';
import { expect, test, vi } from 'vitest';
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
import { liveCatalogRevisionProvider } from '../../../live/catalog/live_catalog_revision.ts';
import { groupOf } from '../../../live/catalog/testing/channels.ts';
import { countedGroupsProvider } from '../../../live/groups/live_catalog_index_provider.ts';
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
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { testRoot } from '../../../platform/testing/test_root.ts';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { LiveGroupsSettingsPage } from './live_groups_settings_page.tsx';

const { render } = testRoot();

/** Opens the page for Anna, over real preferences and a sync that ends when the test says so. */
function openPage(readGroups = async () => ['Film', 'News', 'Sport']) {
  // Filled when App is first drawn. The preferences are made before that, which works because
  // their callback reads it only when called.
  let providers!: Reader;
  const preferences = new LiveGroupPreferencesRepository(
    new KeyValueStore({ readAll: async () => ({}), write: async () => {}, remove: async () => {} }),
    async () => {
      const profileId = providers.read(selectedProfileIdProvider);
      return profileId === undefined ? undefined : { accountId: 'home', profileId };
    },
    async () => {},
  );
  const groups = async () => (await readGroups()).map((name) => groupOf(name));
  let letSyncEnd = (): void => undefined;
  // The executor runs at once, so letSyncEnd is the real one before anybody can call it. Until
  // then the scope reader has no answer.
  const synced = new Promise<undefined>((resolve) => {
    letSyncEnd = () => resolve(undefined);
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
    // As live television does.
    useProvider(countedGroupsProvider('panel'));
    // The number is the page's key. A new one, 0 to 1, makes React drop the page with its state
    // and mount another, so what still shows was kept outside it.
    const [visit, setVisit] = useState(0);
    // Made anew in each draw with that draw's visit, which is why the returned control looks it up
    // at every call. flushSync has the new page mounted before the call returns.
    reopen = () => flushSync(() => setVisit(visit + 1));
    return <LiveGroupsSettingsPage key={visit} />;
  }
  render(onPage(<App />, { surface: 'mobile', overrides }));
  const ben = { id: 'ben', name: 'Ben', avatarKey: '', isProtected: false, isDefault: false };
  const sync = () =>
    providers.read(startupProfileSyncProvider.notifier).run(localProfileSession(ben));
  return {
    preferences,
    reopen: () => reopen(),
    chooseBen: () => {
      providers.read(selectedProfileIdProvider.notifier).select('ben');
      void sync();
    },
    endSync: () => {
      // The promise is let go first, then a run is handed back that the test can await.
      letSyncEnd();
      return sync();
    },
    changeCatalogue: () => providers.read(liveCatalogRevisionProvider.notifier).increment(),
  };
}

/** The hidden ones are in brackets. */
function shown(): string {
  const rows = page.getByRole('switch').elements();
  const names = rows.map((row) => {
    // Takes the capital and the small letters after it, and leaves the rest of the row's text:
    // 'News12' gives 'News'. A name such as 'TV' would give an empty string.
    const [name = ''] = /^[A-Z][a-z]+/.exec(row.textContent) ?? [];
    return row.ariaChecked === 'true' ? name : `(${name})`;
  });
  return names.join(' ');
}

const hide = (name: string) => userEvent.click(page.getByRole('switch', { name }));

test('whoever is chosen over the page finds their own groups, also those that come a moment later, and what is changed there lasts', async () => {
  const { preferences, reopen, endSync, chooseBen } = openPage();
  await expect.poll(shown).toBe('Film News Sport');
  await hide('News');
  await expect.poll(shown).toBe('Film (News) Sport');

  // News was hidden before Ben was chosen, and must be visible for him.
  chooseBen();
  await expect.poll(shown).toBe('Film News Sport');
  // Saved past the page while the sync is still open; the page has to show this order once the
  // sync has ended.
  await preferences.saveOrder('panel', ['News', 'Film', 'Sport']);
  await endSync();
  await expect.poll(shown).toBe('News Film Sport');

  await hide('News');
  await expect.poll(shown).toBe('(News) Film Sport');
  reopen();
  await expect.poll(shown).toBe('(News) Film Sport');
});

test('a slow catalogue keeps nobody from their own groups, and what is chosen meanwhile stays', async () => {
  const groups = ['Film', 'News', 'Sport'];
  let answer!: (names: string[]) => void;
  const late = new Promise<string[]>((resolve) => {
    answer = resolve;
  });
  // The first read answers at once, and the later ones wait for the late answer.
  const readGroups = vi.fn(() => late).mockResolvedValueOnce(groups);
  const { chooseBen, changeCatalogue, endSync } = openPage(readGroups);
  await expect.poll(shown).toBe('Film News Sport');
  await hide('News');
  await expect.poll(shown).toBe('Film (News) Sport');
  chooseBen();
  await expect.poll(shown).toBe('Film News Sport');

  changeCatalogue();
  await endSync();
  await hide('Film');
  // One step up turns Film, News, Sport into Film, Sport, News.
  await userEvent.type(page.getByRole('button', { name: 'Move Sport' }), '{ArrowUp}');
  await expect.poll(shown).toBe('(Film) Sport News');
  // The late list has News before Sport and a new group. The order chosen meanwhile and the hidden
  // Film stay, and Talk goes to the end.
  answer([...groups, 'Talk']);
  await expect.poll(shown).toBe('(Film) Sport News Talk');
});
