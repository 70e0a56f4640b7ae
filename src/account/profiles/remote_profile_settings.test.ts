import { expect, test, vi } from 'vitest';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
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

test('all eight settings are sent, with null for what is not chosen', () => {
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
