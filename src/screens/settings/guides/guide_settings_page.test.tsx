/*
 * Drives the guide list page and the form that adds a guide in a real browser, with fakes for the
 * clock, the store and whatever follows the settings. In the first test one page lives through
 * three rounds: two quick changes, a change cut off by a switch of profile, and a change followed
 * by leaving. The rounds build on each other, since the store and the page keep their state
 * between them. The second test needs only the form and its callback.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { EpgGuide } from '../../../core/settings/epg_guide.ts';
import {
  type LocalSettingsStore,
  localSettingsStoreProvider,
} from '../../../core/settings/local_settings_store.ts';
import {
  type SettingsFollowers,
  settingsFollowersProvider,
} from '../../../core/settings/settings_followers.ts';
import { epgCoverageProvider, guideStatusesProvider } from '../../../live/epg/guide_providers.ts';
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
import { AddGuideForm } from './add_guide_form.tsx';
import { GuideSettingsPage } from './guide_settings_page.tsx';

const { render } = testRoot();

test('each change is kept at once; the app hears of quick ones together, or when the page is left, and of none for another profile', async () => {
  // The page gets its timer from these overrides, so the wait of a second passes only through
  // time.pass.
  const time = new FakeTime();
  // The source of the guide between them is off.
  let settings = { epgGuides: ['one', 'off', 'two'].map((id) => EpgGuide.sourceOwn(id)) };
  // Writes the stored list as text, such as "one:false off:true two:true", so that one comparison
  // covers both order and switches.
  const shown = () => settings.epgGuides.map(({ id, enabled }) => `${id}:${enabled}`).join(' ');
  const told: string[] = [];
  const pushProfileSettings = vi.fn<SettingsFollowers['pushProfileSettings']>();
  const followers: SettingsFollowers = {
    reportLegalAcceptance: async () => undefined,
    pushProfileSettings,
    // Notes what the store holds at the moment the guides are refreshed, which proves that saving
    // came first.
    refreshGuides: async () => void told.push(shown()),
  };
  // Saving merges the changes and hands back the whole, as later loads must see them.
  const store = {
    load: async () => settings,
    async saveAndQueueSync(changes: typeof settings) {
      settings = { ...settings, ...changes };
      return settings;
    },
  };
  const overrides = [
    ...time.overrides,
    overrideValue(localSettingsStoreProvider, store as unknown as LocalSettingsStore),
    overrideValue(settingsFollowersProvider, followers),
    override(
      activeSourcesProvider,
      asyncProvider(() => [sourceOf('one'), sourceOf('two')]),
    ),
    override(
      guideStatusesProvider,
      asyncProvider(() => []),
    ),
    override(
      epgCoverageProvider,
      asyncProvider(() => ({ totalChannels: 0, matchedChannels: 0, perGuide: new Map() })),
    ),
  ];
  // Set while rendering, because the profile has to be changed in the same container that the page
  // reads.
  let providers!: Reader;
  function LoadedPage() {
    providers = useProviders();
    return useProvider(appSettingsProvider).hasValue && <GuideSettingsPage />;
  }
  render(onPage(<LoadedPage />, { surface: 'tv', overrides }));
  await userEvent.click(page.getByRole('switch', { name: 'one' }));
  expect(shown()).toBe('one:false off:true two:true');
  expect(pushProfileSettings).toHaveBeenCalledOnce();
  // The move comes 900 ms after the switch and starts the second anew. After 900 ms more nothing
  // is told yet, and the last 100 ms complete it.
  await time.pass(900);
  await userEvent.click(page.getByRole('button', { name: 'Move one down' }));
  await time.pass(900);
  expect(told).toEqual([]);
  await time.pass(100);
  expect(told).toEqual(['two:true off:true one:false']);

  await userEvent.click(page.getByRole('switch', { name: 'one' }));
  // Puts another list in the store before the profile changes. If the waiting change were still
  // written, shown() would no longer be "two:true".
  settings = { epgGuides: [EpgGuide.sourceOwn('two')] };
  providers.read(selectedProfileIdProvider.notifier).select('ben');
  await time.pass(1000);
  expect(shown()).toBe('two:true');
  expect(told).toHaveLength(1);

  // The dropped change has left the page's list as last told, with "one" off, so this click turns
  // it on.
  await userEvent.click(page.getByRole('switch', { name: 'one' }));
  // Unmounting tells at once: no time is passed here, and the poll waits only for the promises.
  render(null);
  await expect.poll(() => told[1]).toBe('two:true off:true one:true');
});

test('Enter leads from the address of a guide to its name, which tells it from others of its host', async () => {
  const onAdded = vi.fn<(guide: EpgGuide) => void>();
  render(onPage(<AddGuideForm onAdded={onAdded} />, { surface: 'desktop' }));
  await userEvent.fill(page.getByLabelText('Address (XMLTV)'), 'guides.example/de.xml');
  // The first Enter moves on to the name and the second one adds the guide. The name loses its
  // trailing space, and the address, typed without a scheme, gets http.
  await userEvent.keyboard('{Enter}Germany {Enter}');
  const added = { url: 'http://guides.example/de.xml', label: 'Germany' };
  expect(onAdded).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(added));
});
