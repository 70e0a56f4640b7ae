/*
 * Runs the settings notifier and the store beneath it over preferences in a temporary folder, with
 * the clock, the sync queue and the followers replaced. A test that starts the app twice gets the
 * same folder both times, which stands for a restart: only what was written is still there. Some
 * tests go through the notifier as a user's change does, others call the store directly, as for
 * what comes from the backend or another device. What would be sent to other devices gathers in
 * one list for the test.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { createPreferences } from '../../../host/preferences/preferences.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { FakeTime } from '../environment/testing/fake_time.ts';
import { queueSyncOpProvider, type SyncChange } from '../outbox/queue_sync_op.ts';
import * as crashReports from '../reporting/crash_reports.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { selectedProfileIdProvider } from '../session/selected_profile_id.ts';
import { KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import type { AppSettings } from './app_settings.ts';
import { appSettingsProvider } from './app_settings_notifier.ts';
import { EpgGuide } from './epg_guide.ts';
import { localSettingsStoreProvider } from './local_settings_store.ts';
import { settingsFollowersProvider } from './settings_followers.ts';

/**
 * The fields that are undefined are spelled out because toStrictEqual tells a missing key from one
 * that holds undefined.
 */
const defaults: AppSettings = {
  localeOverride: undefined,
  preferredAudioLanguageCode: undefined,
  subtitleMode: 'off',
  autoplayNextEpisode: true,
  nextEpisodeTiming: 'end',
  nextEpisodeOffset: { value: 60, isPercent: false },
  defaultVideoFit: 'fit',
  decoderPreference: 'auto',
  surroundSoundEnabled: false,
  adaptiveStreaming: true,
  sortingRules: undefined,
  showAdultContent: false,
  liveDefaultView: 'channels',
  liveAutoPlayOnEntry: true,
  epgGuides: undefined,
  userAgent: 'IPTVSmartersPro',
  surfaceOverride: undefined,
  legalAccepted: false,
  crashReports: true,
  audienceMeasurement: true,
};

const guide = EpgGuide.custom({ id: 'usr_1', url: 'http://guide.example/a.xml', label: 'Mine' });

let folder: string;
let queued: SyncChange[];
/**
 * Made once for the whole file, so the calls they record would add up from test to test if they
 * weren't cleared.
 */
const followers = {
  reportLegalAcceptance: vi.fn(),
  pushProfileSettings: vi.fn(),
  refreshGuides: vi.fn(),
};

beforeEach(async () => {
  folder = await temporaryFolder();
  queued = [];
});

afterEach(() => {
  // Restoring gives spied functions such as AppErrorReporter.report their own code back; clearing
  // empties the calls of the shared followers, which one test counts exactly.
  vi.restoreAllMocks();
  vi.clearAllMocks();
});

/** An app over what is on disk, as after a start. */
async function startApp(stored: Record<string, PreferenceValue> = {}) {
  const preferences = await createPreferences(folder);
  // Written under the raw keys before the container exists: the first load finds them, and nothing
  // is queued for them.
  for (const [key, value] of Object.entries(stored)) await preferences.write(key, value);
  const container = new ProviderContainer({
    overrides: [
      ...new FakeTime().overrides,
      overrideValue(keyValueStoreProvider, new KeyValueStore(preferences)),
      overrideValue(settingsFollowersProvider, followers),
      overrideValue(queueSyncOpProvider, async (change) => {
        // Takes the place of sending. The variable is looked up at the time of the call, so a
        // change lands in the list of the running test.
        queued.push(change);
      }),
    ],
  });
  return {
    preferences,
    store: container.read(localSettingsStoreProvider),
    settings: container.read(appSettingsProvider.notifier),
    // Reads the future and not the present state, so that a load still under way is waited for.
    current: () => container.read(appSettingsProvider.future),
    reload: () => container.invalidate(appSettingsProvider),
    // Without an id no profile is in use, as for a guest.
    useProfile: (id?: string) => container.read(selectedProfileIdProvider.notifier).select(id),
  };
}

test('a new installation has the defaults and stores nothing', async () => {
  const { current, preferences } = await startApp();
  expect(await current()).toStrictEqual(defaults);
  // Loading must not write the defaults down, or they would look like choices of the user.
  expect(await preferences.readAll()).toEqual({});
});

test('every setting survives a restart', async () => {
  // Each value differs from its default, so a field that is lost on the way to the disk or back
  // shows up.
  const changed: AppSettings = {
    localeOverride: 'en',
    preferredAudioLanguageCode: 'fr',
    subtitleMode: 'uiOnForeignAudio',
    autoplayNextEpisode: false,
    nextEpisodeTiming: 'beforeEnd',
    nextEpisodeOffset: { value: 5, isPercent: true },
    defaultVideoFit: 'zoom',
    decoderPreference: 'forceSoftware',
    surroundSoundEnabled: true,
    adaptiveStreaming: false,
    sortingRules: [{ criterion: 'quality', value: '4K' }, { criterion: 'confidence' }],
    showAdultContent: true,
    liveDefaultView: 'guide',
    liveAutoPlayOnEntry: false,
    epgGuides: [guide, EpgGuide.sourceOwn('src_1', false)],
    userAgent: 'VLC',
    surfaceOverride: 'tv',
    legalAccepted: true,
    crashReports: false,
    audienceMeasurement: false,
  };
  const before = await startApp();
  await before.settings.save(changed);
  // A second container over the same folder: nothing held in memory by the first can help here.
  const { current, preferences } = await startApp();
  expect(await current()).toStrictEqual(changed);
  // Pins the stored form, which later starts have to read: choices in snake case, an offset of 5
  // percent as '5%', and the accepted terms as their version instead of a yes or no.
  expect(await preferences.readAll()).toMatchObject({
    'settings.locale': 'en',
    'settings.subtitleMode': 'ui_on_foreign_audio',
    'settings.nextEpisodeTiming': 'before_end',
    'settings.nextEpisodeOffset': '5%',
    'settings.legal.acceptedVersion': '2026-09-30',
  });
});

// Only three of these values are reported. An unknown decoder, a blank user agent and the
// acceptance of older terms become defaults quietly, and 'fre' is read as 'fr'. Of the sorting
// rules, 7 and the unknown criterion are dropped, while the good one beside them stays.
test('a damaged value falls back to its default and is reported, the others stay', async () => {
  const report = vi.spyOn(AppErrorReporter, 'report').mockReturnValue();
  const { current } = await startApp({
    'settings.epgGuides': '[{"url":"http://u:secret@',
    'settings.autoplayNextEpisode': 'no',
    'settings.nextEpisodeOffset': 'soon',
    'settings.decoderPreference': 'FORCEHARDWARE',
    'settings.legal.acceptedVersion': '2026-09-29',
    'settings.preferredAudioLanguageCode': 'fre',
    'settings.sortingRules': '[7, {"criterion":"taste"}, {"criterion":"quality","value":"4K"}]',
    'settings.userAgent': '  ',
  });
  expect(await current()).toStrictEqual({
    ...defaults,
    preferredAudioLanguageCode: 'fr',
    sortingRules: [{ criterion: 'quality', value: '4K' }],
  });
  // Sorted, so that the test doesn't depend on the order in which the values are decoded.
  expect(report.mock.calls.map(([, origin]) => origin).toSorted()).toEqual([
    'local_settings_decode_autoplay_next_episode',
    'local_settings_decode_epg_guides',
    'local_settings_decode_next_episode_offset',
  ]);
  // A parse error may quote the text it failed on, and the address of a guide can hold a password.
  expect(report.mock.calls.map(([error]) => String(error)).join()).not.toContain('secret');
});

test('the single guide of earlier versions is taken over once', async () => {
  const legacy = { 'settings.globalEpgUrlOverride': ' http://guide.example/all.xml ' };
  const { current, settings } = await startApp(legacy);
  // The id is built from the replaced clock: its time in milliseconds, followed by three zeros.
  const id = `usr_${Date.parse('2026-12-24T20:00:00Z')}000`;
  expect((await current()).epgGuides).toEqual([
    EpgGuide.custom({ id, url: 'http://guide.example/all.xml', label: 'guide.example' }),
  ]);
  // Clears the list and starts again: if the old key still counted, the guide would be back after
  // the restart.
  await settings.save({ epgGuides: undefined });
  expect((await (await startApp()).current()).epgGuides).toBeUndefined();
});

describe('changes', () => {
  test('that come at once are all kept, also while the settings are loaded again', async () => {
    const { settings, current, reload } = await startApp();
    // This load begins before the saves and the second one while they are under way. Neither may
    // put older settings over the saved ones.
    reload();
    // The second save starts without waiting for the first. If each wrote back all the settings it
    // had read, one of the two changes would be lost.
    const saves = [settings.save({ showAdultContent: true }), settings.save({ userAgent: 'VLC' })];
    reload();
    await Promise.all(saves);
    expect(await current()).toStrictEqual({
      ...defaults,
      showAdultContent: true,
      userAgent: 'VLC',
    });
  });

  test('are queued for other devices, and only what became different', async () => {
    const { settings } = await startApp({ 'settings.locale': 'en' });
    // Three of the five are queued. Autoplay is true by default, so nothing changes there;
    // surround sound does change, from false to true, but is not passed on. Clearing the stored
    // locale becomes a delete without data, and the user agent goes out as a flag of the account,
    // not as a setting.
    await settings.save({
      localeOverride: undefined,
      autoplayNextEpisode: true,
      epgGuides: [guide],
      userAgent: 'VLC',
      surroundSoundEnabled: true,
    });
    const facts = queued.map(({ entity, identity, action, data }) => [
      `${entity} ${identity.key} ${action}`,
      data,
    ]);
    expect(facts).toEqual([
      ['setting field_key=locale_override delete', undefined],
      ['setting field_key=epg_guides put', { value: [EpgGuide.toJson(guide)] }],
      ['accountFlag flag_key=user_agent put', { value: 'VLC' }],
    ]);
  });

  test('by another device are not undone by a later change here', async () => {
    const { store, settings, current } = await startApp();
    // Has the notifier load first, so that it holds the subtitle mode 'off' when the store is
    // written to behind its back. A save built on that older state would bring 'off' back.
    await current();
    await store.writeRemoteField('subtitle_mode', 'ui_on_foreign_audio');
    await settings.save({ showAdultContent: true });
    expect(await current()).toMatchObject({
      subtitleMode: 'uiOnForeignAudio',
      showAdultContent: true,
    });
    // Only the change made here: what came from another device isn't sent out again.
    expect(queued).toHaveLength(1);
  });

  test('waiting to be sent win over the copy of the backend, also a cleared one', async () => {
    // No locale is stored although 'locale_override' is pending below, which is how a cleared
    // setting looks. The remote 'en' must therefore not fill the gap.
    const { store } = await startApp({
      'settings.defaultVideoFit': 'zoom',
      'settings.profile': 'user-1.anna',
    });
    const remote = {
      localeOverride: 'en',
      defaultVideoFit: 'fit',
      adaptiveStreaming: false,
    } as const;
    const scope = (profileId: string) => ({ accountId: 'user-1', profileId });
    const pending = ['locale_override', 'default_video_fit'];
    await store.saveKeepingPendingFields(scope('anna'), remote, pending);
    // The stored profile is that of anna, so the copy for ben is not taken and the subtitle mode
    // stays 'off'.
    await store.saveKeepingPendingFields(scope('ben'), { subtitleMode: 'uiOnForeignAudio' }, []);
    expect(await store.load()).toStrictEqual({
      ...defaults,
      defaultVideoFit: 'zoom',
      adaptiveStreaming: false,
    });
    // Taking over a copy is no change by the user, so nothing goes back to the other devices.
    expect(queued).toEqual([]);
  });

  test('win over the copy of the backend until it was told, and so do those of other devices', async () => {
    const { store, settings, useProfile } = await startApp({ 'settings.profile': 'user-1.anna' });
    const copy = { subtitleMode: 'off', adaptiveStreaming: true, defaultVideoFit: 'zoom' } as const;
    const scope = { accountId: 'user-1', profileId: 'anna' };
    // No field is pending in the queue here, so what is kept is kept only because it is newer than
    // the copy.
    const takeCopy = () => store.saveKeepingPendingFields(scope, copy, []);
    useProfile('anna');
    await store.writeRemoteField('adaptive_streaming', false);
    // The answer holds all settings as they are now, including the streaming choice of the other
    // device. It serves below as what the backend was told.
    const told = await settings.save({ subtitleMode: 'uiOnForeignAudio' });
    const kept = { subtitleMode: 'uiOnForeignAudio', adaptiveStreaming: false };
    expect(await takeCopy()).toMatchObject({ ...kept, defaultVideoFit: 'zoom' });
    await settings.save({ defaultVideoFit: 'stretch' });
    // The backend now knows the subtitle mode and the streaming choice, so its copy wins for both.
    // The video fit became 'stretch' after that answer was given and stays newer than the copy.
    await store.noteCopied(scope, told);
    expect(await takeCopy()).toMatchObject({ ...copy, defaultVideoFit: 'stretch' });
  });

  test('of a guest give way to that copy, also after a session that ended or a sign-out by an earlier version', async () => {
    // A field is marked as newer than the copy but no profile is stored with it, so the mark
    // belongs to nobody and must not hold off the copy of the one who signs in.
    const { store, settings, useProfile } = await startApp({
      'settings.subtitleMode': 'ui_on_foreign_audio',
      'settings.newerThanCopy': 'subtitleMode',
    });
    const copy = { subtitleMode: 'off', adaptiveStreaming: true } as const;
    const scope = { accountId: 'user-1', profileId: 'anna' };
    await store.changeProfile(scope);
    expect(await store.saveKeepingPendingFields(scope, copy, [])).toMatchObject(copy);
    useProfile('anna');
    await store.writeRemoteField('adaptive_streaming', true);
    // The session ends without the profile being forgotten. The change that follows is that of a
    // guest, although the store last worked for anna.
    useProfile(undefined);
    await settings.save({ adaptiveStreaming: false });
    expect(await store.saveKeepingPendingFields(scope, copy, [])).toMatchObject(copy);
  });
});

test('an account that leaves takes its settings along, and the next one begins with the defaults', async () => {
  const { store } = await startApp();
  await store.save({ epgGuides: [guide] });
  // Nobody was signed in before, so the guides set until now pass to the profile that comes first.
  await store.changeProfile({ accountId: 'anna', profileId: 'kids' });
  expect(await store.load()).toMatchObject({ epgGuides: [guide] });
  await store.save({ sortingRules: [{ criterion: 'confidence' }], userAgent: 'VLC' });
  await store.forgetProfiles('anna');
  // The guides and the sorting rules leave with the account, while the user agent stays with the
  // device.
  expect(await store.load()).toStrictEqual({ ...defaults, userAgent: 'VLC' });
  // Set between two accounts, thus by a guest: bob takes it over, but none of the sorting rules of
  // anna.
  await store.save({ subtitleMode: 'uiOnForeignAudio' });
  await store.changeProfile({ accountId: 'bob', profileId: 'bob' });
  expect(await store.load()).toMatchObject({
    subtitleMode: 'uiOnForeignAudio',
    sortingRules: undefined,
  });
});

// Null removes the stored value, and a value of the wrong kind, such as 3 for a language, changes
// nothing. 'constructor' is a name that plain objects inherit, so looking it up carelessly would
// find something where there is no such field.
test.each([
  ['show_adult_content', true, { 'settings.showAdultContent': true }],
  ['epg_guides', [{ id: 'a' }], { 'settings.epgGuides': '[{"id":"a"}]' }],
  ['locale_override', null, {}],
  ['locale_override', 3, { 'settings.locale': 'fr' }],
  ['constructor', 'x', { 'settings.locale': 'fr' }],
])('the remote field "%s" with the value %j', async (fieldKey, value, expected) => {
  const { store, preferences } = await startApp({ 'settings.locale': 'fr' });
  await store.writeRemoteField(fieldKey, value);
  // An empty expectation means that the locale itself is gone; otherwise it must still be there
  // beside what the case adds.
  expect(await preferences.readAll()).toEqual(
    Object.keys(expected).length === 0 ? {} : { 'settings.locale': 'fr', ...expected },
  );
});

test('crash reports follow the accepted terms and the choice of the user', async () => {
  const apply = vi.spyOn(crashReports, 'applyCrashReportsSetting').mockResolvedValue();
  const { settings, current } = await startApp();
  await settings.setCrashReports(false);
  await settings.setCrashReports(true);
  await settings.acceptLegal();
  await settings.setCrashReports(false);
  // The second call wants reports, but the terms aren't accepted yet, so false is applied.
  // Accepting them then applies the stored wish, true, without it being set again.
  expect(apply.mock.calls).toEqual([[false], [false], [true], [false]]);
  expect(await current()).toMatchObject({ legalAccepted: true, crashReports: false });
  expect(followers.reportLegalAcceptance).toHaveBeenCalledTimes(1);
});

test('a new list of guides is kept before the guides are read', async () => {
  const { settings, preferences } = await startApp();
  // Reads the preferences at the moment the refresh is asked for, so the result shows what had
  // been stored by then and not what was stored later.
  const stored = followers.refreshGuides.mockImplementation(() => preferences.readAll());
  await settings.setEpgGuides([guide]);
  // The notifier doesn't wait for the refresh, so its promise is awaited here. The key stands in
  // an array because a plain text with a dot would be taken for a path.
  expect(await stored.mock.results[0]!.value).toHaveProperty(['settings.epgGuides']);
});

test('who is no longer counted is forgotten', async () => {
  const visitor = { 'analytics.visitorId': 'ab', 'analytics.visitorIdCreatedAt': '2026-01-01' };
  const { settings, preferences } = await startApp(visitor);
  // Being counted is the default, so this stores nothing and leaves the visitor as he was.
  await settings.setAudienceMeasurement(true);
  expect(await preferences.readAll()).toEqual(visitor);
  await settings.setAudienceMeasurement(false);
  // Both entries of the visitor are gone, and the refusal itself is kept, so that it holds after a
  // restart.
  expect(await preferences.readAll()).toEqual({ 'settings.privacy.audienceMeasurement': false });
});
