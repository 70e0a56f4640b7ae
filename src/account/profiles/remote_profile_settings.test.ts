/*
 * Checks how profile settings are turned into the backend's JSON and back, and how several devices
 * share them through a simulated backend. The table tests at the top call fromJson and toJson
 * directly. The others build a world with startWorld, save through settingsOf, and then look at
 * the request bodies, at the account's records or at what a device reads back. A save ends before
 * its request is answered, so the tests wait with vi.waitFor before they count, and hold or
 * disturb the server's answers to fix the order of events.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { refusal } from '../../../test/world/backend/answers.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { createSyncWorld, type SyncDevice } from '../sync/testing/sync_world.ts';
import { profileSessionProvider } from './profile_session.ts';
import { type ProfileSettings, RemoteProfileSettings } from './remote_profile_settings.ts';

/**
 * Four members are left unchosen, so that toJson has to write null for them.
 */
const settings: ProfileSettings = {
  localeOverride: undefined,
  preferredAudioLanguageCode: undefined,
  autoplayNextEpisode: true,
  sortingRules: undefined,
  epgGuides: undefined,
  subtitleMode: 'uiOnForeignAudio',
  adaptiveStreaming: true,
  defaultVideoFit: 'fit',
};

// In the last row 'fre' becomes 'fr', while 'EN' and 'Zoom' match no choice exactly and give
// undefined and 'fit'. A list whose only item is bad ends as [], not as undefined.
test.each([
  ['what was not sent is not mentioned', {}, { autoplayNextEpisode: true }],
  [
    'null says that nothing is chosen',
    { locale_override: null, sorting_rules: null, autoplay_next_episode: 'no' },
    { localeOverride: undefined, sortingRules: undefined, autoplayNextEpisode: true },
  ],
  [
    'values are taken exactly, and bad items are left out',
    {
      locale_override: 'EN',
      preferred_audio_language_code: 'fre',
      default_video_fit: 'Zoom',
      sorting_rules: [3, { criterion: 'language', value: 'fr' }],
      epg_guides: [{ kind: 'custom', id: '' }],
      autoplay_next_episode: false,
    },
    {
      localeOverride: undefined,
      preferredAudioLanguageCode: 'fr',
      defaultVideoFit: 'fit',
      sortingRules: [{ criterion: 'language', value: 'fr' }],
      epgGuides: [],
      autoplayNextEpisode: false,
    },
  ],
])('%s', (_, json, expected) => {
  // toStrictEqual tells a member that is undefined from one that is missing, which toEqual does
  // not. A null that was sent must leave the member in place with undefined.
  expect(RemoteProfileSettings.fromJson(json)).toStrictEqual(expected);
});

// Each row has a value of the wrong kind: a text for a number, a text for a list, a number for a
// text. That refuses the whole document, whereas an unknown word only falls back to a default.
test.each([{ version: '2' }, { sorting_rules: 'none' }, { subtitle_mode: 1 }])(
  '%j is no settings document',
  (json) => expect(() => RemoteProfileSettings.fromJson(json)).toThrow(TypeError),
);

test('settings are sent with null for what is not chosen', () => {
  expect(RemoteProfileSettings.toJson(settings)).toStrictEqual({
    locale_override: null,
    preferred_audio_language_code: null,
    autoplay_next_episode: true,
    subtitle_mode: 'ui_on_foreign_audio',
    sorting_rules: null,
    epg_guides: null,
    adaptive_streaming: true,
    default_video_fit: 'fit',
  });
});

const SETTINGS = '/v1/profile/settings';
/**
 * Taken from toJson itself, so a new setting joins the list without a change here.
 */
const ALL_NAMES = Object.keys(RemoteProfileSettings.toJson(settings)).toSorted();

/**
 * Has to be called within a running test, because onTestFinished ties the end of the world to it.
 * patches reads the request log anew at each call, so a result that was kept does not grow.
 */
async function startWorld() {
  const world = await createSyncWorld();
  onTestFinished(() => world.end());
  const { server } = world.backend;
  const patches = () =>
    server.requestsTo(SETTINGS).map(({ body }) => JSON.parse(body.toString()) as JsonObject);
  const { backend } = world;
  // With the folder of a stopped device this starts that device again with what it had stored.
  // Without one it is a new device.
  const startDevice = (folder?: string) => world.startDevice(folder);
  return { startDevice, backend, server, patches };
}

const settingsOf = ({ app }: SyncDevice) => app.read(appSettingsProvider.notifier);

test('a change on one device leaves what another one changed, and so does one that waited', async () => {
  const { startDevice, server, patches } = await startWorld();
  const [desktop, phone] = [await startDevice(), await startDevice()];
  const guide = EpgGuide.custom({ id: 'usr_1', url: 'http://guide.example/a.xml', label: 'Mine' });
  // While the first answer is held, the two saves after it have to wait, and they then share one
  // request. Three saves so make two requests.
  const answer = server.hold(SETTINGS);
  await settingsOf(desktop).save({ autoplayNextEpisode: false });
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  await settingsOf(desktop).save({ epgGuides: [guide] });
  await settingsOf(desktop).save({ subtitleMode: 'uiOnForeignAudio' });
  answer();
  await vi.waitFor(() => expect(patches()).toHaveLength(2));

  // showAdultContent is none of the profile settings, so it must not cause a request here. Nor may
  // the phone tell the desktop's changes back after it has read them.
  await settingsOf(phone).save({ showAdultContent: true });
  await phone.sync();
  expect(patches()).toHaveLength(2);
  await settingsOf(phone).save({ adaptiveStreaming: false });
  await phone.sync();
  // A backend may clear what isn't named.
  expect(patches().map((patch) => Object.keys(patch).toSorted())).toEqual(
    Array.from({ length: 3 }, () => ALL_NAMES),
  );
  // The phone's request named every setting, so it could have put back the desktop's three changes
  // if the phone had not read them before.
  for (const device of [phone, desktop]) {
    await device.sync();
    expect(await device.app.read(appSettingsProvider.future)).toMatchObject({
      autoplayNextEpisode: false,
      adaptiveStreaming: false,
      epgGuides: [guide],
      subtitleMode: 'uiOnForeignAudio',
    });
  }
});

test('settings are only told after all was read that others changed, whatever comes in between', async () => {
  const { startDevice, server, patches } = await startWorld();
  const [desktop, phone] = [await startDevice(), await startDevice()];
  await settingsOf(desktop).save({ defaultVideoFit: 'zoom' });
  await desktop.sync();
  // Empties the log, so that the desktop's own request does not count below.
  server.requests.length = 0;

  // The phone cannot read what the desktop changed while this fails, so it has to keep its own
  // settings back.
  const repair = server.disturb('/v1/sync/changes', { answer: { status: 500 } });
  await settingsOf(phone).save({ autoplayNextEpisode: false });
  await phone.sync();
  repair();
  // A complete sync of another profile says nothing about what was changed for anna, so her
  // settings must go on waiting.
  await phone.openProfile('ben');
  await vi.waitFor(() => expect(phone.isUpToDate).toBe(true));
  expect(patches()).toEqual([]);
  await phone.openProfile('anna');
  // The second member is the desktop's change. The phone can only name it if it read before it
  // told.
  const told = { autoplay_next_episode: false, default_video_fit: 'zoom' };
  await vi.waitFor(() => expect(patches()).toMatchObject([told]));

  // Every path answers 503 from here on, so the phone stops with a change that no request has
  // settled. It has to come back from the phone's folder.
  const reconnect = server.disturb(/./, { answer: { status: 503 } });
  await settingsOf(phone).save({ subtitleMode: 'uiOnForeignAudio' });
  await phone.core.stop();
  reconnect();
  const again = await startDevice(phone.folder);
  await again.core.time.pass(0);
  const toldLater = { ...told, subtitle_mode: 'ui_on_foreign_audio' };
  await vi.waitFor(() => expect(patches().at(-1)).toMatchObject(toldLater));
});

test('settings are told one after the other, newest last, and a failure is only logged', async () => {
  // Keeps the log quiet and counts the failures. Any further warning in this test would upset the
  // counts.
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const { startDevice, server, patches } = await startWorld();
  const device = await startDevice();
  const sent = () => patches().map((patch) => patch['default_video_fit']);
  const save = (defaultVideoFit: ProfileSettings['defaultVideoFit']) =>
    settingsOf(device).save({ defaultVideoFit });

  // The late answer keeps the first request under way while the next two saves are made.
  server.disturb(SETTINGS, { delayMs: 2000, times: 1 });
  await save('zoom');
  await vi.waitFor(() => expect(sent()).toEqual(['zoom']));
  await save('fit');
  await save('stretch');
  expect(sent()).toEqual(['zoom']);
  // Meets the request for 'stretch'. The save itself has already ended well, so the warning is the
  // only sign of the failure.
  server.disturb(SETTINGS, { answer: { status: 503 }, times: 1 });
  await vi.waitFor(() => expect(warn).toHaveBeenCalledTimes(1));
  // 'fit' was replaced by 'stretch' before its turn came, so no request carries it.
  expect(sent()).toEqual(['zoom', 'stretch']);
  await device.sync();
  // The refused value is still waiting, and the next sync sends it again.
  await vi.waitFor(() => expect(sent()).toEqual(['zoom', 'stretch', 'stretch']));

  // The status is good here, but a list is no settings document, so reading the answer fails.
  // Unlike the 503 this is not tried again: the three syncs below add no request.
  server.disturb(SETTINGS, { answer: { body: '[]' } });
  await save('zoom');
  await vi.waitFor(() => expect(warn).toHaveBeenCalledTimes(2));
  for (let minute = 0; minute < 3; minute++) await device.sync();
  expect(sent()).toEqual(['zoom', 'stretch', 'stretch', 'zoom']);
});

test.each([
  ['no copy of the settings', null],
  ['an empty copy', {}],
])('what a guest has set and the account has not reaches all devices, with %s', async (_, copy) => {
  const { startDevice, backend, patches } = await startWorld();
  const [tv, phone] = [await startDevice(), await startDevice()];
  Object.assign(backend.account.profiles[0]!, { settings: copy });
  const identity = { field_key: 'default_video_fit' };
  // The account has a value of its own for the video fit, so the guest's 'zoom' must give way to
  // 'stretch'. It has none for the subtitle mode, so the guest's choice is taken over.
  backend.account.records.put('anna', { kind: 'setting', identity, data: { value: 'stretch' } });
  await tv.app.read(accountSessionProvider.notifier).signOut();
  await settingsOf(tv).save({ subtitleMode: 'uiOnForeignAudio', defaultVideoFit: 'zoom' });
  await tv.core.signIn(backend);
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  await phone.sync();
  // This request names all settings, so it would spoil the guest's subtitle mode if the phone had
  // not learnt of it by now.
  await settingsOf(phone).save({ adaptiveStreaming: false });
  await vi.waitFor(() => expect(patches()).toHaveLength(2));
  for (const device of [phone, tv]) {
    await device.sync();
    expect(await device.app.read(appSettingsProvider.future)).toMatchObject({
      subtitleMode: 'uiOnForeignAudio',
      defaultVideoFit: 'stretch',
      adaptiveStreaming: false,
    });
  }
});

// The first four rows start the device again that made the change, the last one the device that
// only read of it.
test.each([
  ['changed it', 'hangs up', { hangUp: true }],
  ['changed it', 'says nothing that can be read', { answer: { body: 'Thanks' } }],
  ['changed it', 'has a fault', { answer: refusal(500, 'INTERNAL', 'Out of order') }],
  ['changed it', 'has no time', { answer: refusal(429, 'RATE_LIMITED', 'Later') }],
  ['heard of it', 'hangs up', { hangUp: true }],
])(
  'a setting is not undone by the next start of the device that %s, where the backend %s when it is told all',
  async (part, _, trouble) => {
    const { startDevice, server, patches } = await startWorld();
    const [tv, phone] = [await startDevice(), await startDevice()];
    await settingsOf(tv).save({ subtitleMode: 'uiOnForeignAudio' });
    await vi.waitFor(() => expect(patches()).toHaveLength(1));
    // Begins after the first value was told. The backend's copy can thus still say
    // 'ui_on_foreign_audio' when the devices start again, and a device that simply believed it
    // would undo 'off'.
    const repair = server.disturb(SETTINGS, trouble);
    await settingsOf(tv).save({ subtitleMode: 'off' });
    await vi.waitFor(() => expect(patches()).toHaveLength(2));
    await phone.sync();
    for (const { core } of [tv, phone]) await core.stop();
    repair();
    const again = await startDevice(part === 'changed it' ? tv.folder : phone.folder);
    await again.core.time.pass(0);
    // One request came before the trouble, one during it, and the third is the new start telling
    // all once more.
    await vi.waitFor(() => expect(patches()).toHaveLength(3));
    expect(patches()[2]).toMatchObject({ subtitle_mode: 'off' });
    expect(await again.app.read(appSettingsProvider.future)).toMatchObject({ subtitleMode: 'off' });
  },
);

test('a backend that never takes all settings is asked once in a start, and brings what others change', async () => {
  const { startDevice, server, patches } = await startWorld();
  const [tv, phone] = [await startDevice(), await startDevice()];
  // Without a number of times this lasts to the end of the test, so no device ever gets its
  // settings accepted.
  server.disturb(SETTINGS, { answer: refusal(400, 'INVALID', 'No') });
  await settingsOf(tv).save({ subtitleMode: 'uiOnForeignAudio' });
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  await tv.core.stop();
  await phone.sync();
  await settingsOf(phone).save({ subtitleMode: 'off' });
  await vi.waitFor(() => expect(patches()).toHaveLength(2));
  await phone.sync();
  const again = await startDevice(tv.folder);
  await again.core.time.pass(0);
  const present = () => again.app.read(appSettingsProvider).value?.subtitleMode;
  // The three requests are the first one of each device and one from the new start. Both values
  // are compared together, so that the wait ends only when they hold at the same moment. 'off' is
  // the phone's later change, which wins over the one that was refused.
  await vi.waitFor(() => expect([patches().length, present()]).toEqual([3, 'off']));
  for (let minute = 0; minute < 3; minute++) await again.sync();
  expect([patches().length, present()]).toEqual([3, 'off']);
});

test('a setting that is changed while all are being told goes right after them', async () => {
  const { startDevice, backend, server, patches } = await startWorld();
  const tv = await startDevice();
  const answer = server.hold(SETTINGS);
  await settingsOf(tv).save({ subtitleMode: 'uiOnForeignAudio' });
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  // Not one of the profile settings, so it travels as a record of its own and not through the
  // settings path.
  await settingsOf(tv).save({ liveDefaultView: 'guide' });
  await tv.sync();
  const identity = { field_key: 'live_default_view' };
  const told = () => backend.account.records.find('anna', { kind: 'setting', identity });
  // The sync has ended, yet the record is held back as long as the request for all settings is
  // unanswered.
  expect(told()).toBeUndefined();
  // No sync is asked for after this. The answer alone has to set the waiting record free.
  answer();
  await vi.waitFor(() => expect(told()).toMatchObject({ data: { value: 'guide' } }));
});

test('nothing waits for a backend that is silent about settings but the next profile, and that not for long', async () => {
  const { startDevice, server, patches } = await startWorld();
  const tv = await startDevice();
  const repair = server.disturb(SETTINGS, { delayMs: 60_000 });
  await settingsOf(tv).save({ subtitleMode: 'uiOnForeignAudio' });
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  await settingsOf(tv).save({ defaultVideoFit: 'zoom' });
  await tv.sync();
  // The second change waits behind the unanswered request, but neither its save nor the sync was
  // kept waiting.
  expect(patches()).toHaveLength(1);
  repair();
  // Awaited only after the app's time has moved on by five seconds. The opening has to be over by
  // then, long before the 60 seconds of the delay.
  const opening = tv.openProfile('ben');
  await tv.core.time.pass(5_000);
  await opening;
  await tv.openProfile('anna');
  const told = { subtitle_mode: 'ui_on_foreign_audio', default_video_fit: 'zoom' };
  // The first request is the one that got no answer in time. Back in anna's profile, both changes
  // go out together in a single one.
  await vi.waitFor(() => expect(patches().slice(1)).toMatchObject([told]));
});

test('a setting that only the copy of the backend has comes back when all else was read anew', async () => {
  const { startDevice, backend, patches } = await startWorld();
  // No record holds this value, so reading all records anew cannot bring it back. It has to come
  // from the copy.
  backend.account.profiles[0]!.settings = { subtitle_mode: 'ui_on_foreign_audio' };
  const tv = await startDevice();
  backend.sync.restart();
  await tv.sync();
  await tv.openProfile('ben');
  await tv.openProfile('anna');
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  expect(await tv.app.read(appSettingsProvider.future)).toMatchObject({
    subtitleMode: 'uiOnForeignAudio',
  });
  // Taking over the backend's own value is no change, so there is nothing to tell.
  expect(patches()).toEqual([]);
});

test.each([
  ['come', undefined],
  ['are refused', { status: 500, body: 'Not now' }],
])('what is changed until the data of the profile %s stays and is sent', async (_, refused) => {
  const { startDevice, backend, server } = await startWorld();
  const tv = await startDevice();
  const bootstrap = '/v1/profile/bootstrap';
  // Keeps the profile's data on its way while the setting is changed. In the second row it then
  // ends in a refusal.
  const answer = server.hold(bootstrap, refused);
  const refreshed = tv.app.read(profileSessionProvider.notifier).refreshBootstrap();
  await vi.waitFor(() => expect(server.requestsTo(bootstrap)).toHaveLength(1));
  await settingsOf(tv).save({ autoplayNextEpisode: false });
  await tv.sync();
  answer();
  // Has to end well in both rows: a refused refresh does not throw here.
  await refreshed;
  const told = () => backend.account.records.existing('anna', 'setting');
  await vi.waitFor(() => expect(told()).not.toEqual([]));
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  // The data was asked for before the change, so it must not put the old value back.
  expect(await tv.app.read(appSettingsProvider.future)).toMatchObject({
    autoplayNextEpisode: false,
  });
});
