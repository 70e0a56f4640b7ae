import { expect, onTestFinished, test, vi } from 'vitest';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { createSyncWorld, type SyncDevice } from '../sync/testing/sync_world.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { type ProfilesApi, profilesApiProvider } from './profiles_api.ts';
import { pushProfileSettingsProvider } from './push_profile_settings.ts';
import { type ProfileSettings, RemoteProfileSettings } from './remote_profile_settings.ts';
import { type RemoteSettingsApi, remoteSettingsApiProvider } from './remote_settings_api.ts';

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
  expect(RemoteProfileSettings.fromJson(json)).toStrictEqual(expected);
});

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

test('a change on one device leaves what another one changed, and so does one that waited', async () => {
  const world = await createSyncWorld();
  onTestFinished(() => world.end());
  const [desktop, phone] = [await world.startDevice(), await world.startDevice()];
  const settingsOf = ({ app }: SyncDevice) => app.read(appSettingsProvider.notifier);
  const guide = EpgGuide.custom({ id: 'usr_1', url: 'http://guide.example/a.xml', label: 'Mine' });
  const patches = () => world.backend.server.requestsTo('/v1/profile/settings');
  const answer = world.backend.server.hold('/v1/profile/settings');
  await settingsOf(desktop).save({ autoplayNextEpisode: false });
  await vi.waitFor(() => expect(patches()).toHaveLength(1));
  await settingsOf(desktop).save({ epgGuides: [guide] });
  await settingsOf(desktop).save({ subtitleMode: 'uiOnForeignAudio' });
  answer();
  await vi.waitFor(() => expect(patches()).toHaveLength(2));
  await desktop.sync();

  await settingsOf(phone).save({ showAdultContent: true });
  await settingsOf(phone).save({ adaptiveStreaming: false });
  await vi.waitFor(() => expect(patches()).toHaveLength(3));
  const told = patches().map(({ body }) => Object.keys(JSON.parse(body.toString()) as {}));
  expect(told).toEqual([
    ['autoplay_next_episode'],
    ['subtitle_mode', 'epg_guides'],
    ['adaptive_streaming'],
  ]);
  for (const device of [phone, desktop]) {
    await device.sync();
    expect(await device.app.read(appSettingsProvider.future)).toMatchObject({
      adaptiveStreaming: false,
      epgGuides: [guide],
      subtitleMode: 'uiOnForeignAudio',
    });
  }
});

test('pushes go one at a time, newest last, never to another profile, and a failure is only logged', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  const answers: ((error?: Error) => void)[] = [];
  const patch = vi.fn(
    (sent: ProfileSettings) =>
      new Promise<ProfileSettings>((resolve, reject) => {
        answers.push((error) => (error ? reject(error) : resolve(sent)));
      }),
  );
  const container = new ProviderContainer({
    overrides: [
      overrideValue(remoteSettingsApiProvider, {
        patchProfileSettings: patch,
      } as unknown as RemoteSettingsApi),
      overrideValue(profilesApiProvider, {
        selectProfile: async () => ({}),
      } as Partial<ProfilesApi> as ProfilesApi),
    ],
  });
  const push = (defaultVideoFit: ProfileSettings['defaultVideoFit']) =>
    container.read(pushProfileSettingsProvider)({ ...settings, defaultVideoFit });
  const sent = () => patch.mock.calls.map(([{ defaultVideoFit }]) => defaultVideoFit);
  const select = async (profileId: string): Promise<void> => {
    await container.read(confirmedProfileProvider).select(profileId);
    container.read(selectedProfileIdProvider.notifier).select(profileId);
  };

  push('fit');
  expect(sent()).toEqual([]);
  await select('anna');
  push('fit');
  push('zoom');
  push('stretch');
  expect(sent()).toEqual(['fit']);
  answers[0]!(new Error('away'));
  await vi.waitFor(() => expect(sent()).toEqual(['fit', 'stretch']));
  expect(warn).toHaveBeenCalledTimes(1);

  push('zoom');
  const selection = select('bob');
  answers[1]!();
  await selection;
  expect(sent()).toEqual(['fit', 'stretch']);
  push('fit');
  expect(sent()).toEqual(['fit', 'stretch', 'fit']);
});
