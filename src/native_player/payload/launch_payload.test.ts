import { expect, test } from 'vitest';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { profileOf } from '../../account/profiles/testing/profile_of.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { channelFor, requestFor } from '../../player/testing/player_stage.ts';
import { buildNativeAppRailSpec } from '../rail/native_app_rail.ts';
import { nativePlayerLabels } from '../route/native_player_labels.ts';
import { nativePlayerSettings } from '../route/native_player_settings.ts';
import { jsonText } from './json_text.ts';
import { buildLaunchPayload, type NativeLaunch } from './launch_payload.ts';
import { NativePlayerSettings } from './native_player_settings.ts';

const identity = { provider: 'tmdb', mediaType: 'movie', contentId: '603' };

function launchText(launch: Partial<NativeLaunch>): string {
  const payload = buildLaunchPayload('session', {
    request: channelFor('one.ts'),
    alternates: [],
    settings: nativePlayerSettings(undefined, 'fr'),
    labels: nativePlayerLabels('fr', true),
    loaderFrame: 0,
    ...launch,
  });
  return jsonText(payload);
}

test('a channel brings the words and the rail of the app', async () => {
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(appLocaleProvider, 'fr'),
      overrideValue(activeProfileProvider, profileOf('anna', { name: 'Anna' })),
    ],
  });
  const request = channelFor('one.ts', { startHeld: true, identity });
  const text = launchText({ request, appRail: await buildNativeAppRailSpec(providers) });
  for (const part of [
    '"schemaVersion":12',
    '"collapsedWidth":80.0',
    '"railColor":-436207616',
    '"labelFontWeight":700',
    '"profileLabelFontSize":16.099999999999998',
    '"recovery":null',
    '"startHeld":true',
    '"liveZapEnabled":true',
    '"nextEpisodeOffset":"60s"',
    '"label":"Réglages","path":"/settings","selected":false,"iconCodePoint":62318',
    '"profile":{"label":"Anna","avatarPngPath":null,"path":"/profiles/select"}',
  ]) {
    expect(text).toContain(part);
  }
  const { l10n } = JSON.parse(text) as Record<string, unknown>;
  expect(isJsonObject(l10n) && Object.keys(l10n)).toHaveLength(52);
});

test('a film brings its place, and what is needed to save another', () => {
  const request = requestFor('film.mkv', { identity, resumePosition: 1999.9, startHeld: true });
  const text = launchText({ request });
  expect(text).not.toContain('"appRail"');
  expect(JSON.parse(text)).toMatchObject({
    playback: {
      resumeMs: 1999,
      startHeld: false,
      isEpisode: false,
      liveGuideEnabled: false,
      posterUrl: null,
      recovery: {
        identity: { contentId: '603', seasonNumber: null },
        title: 'film.mkv',
        sourceName: null,
      },
    },
  });
});

test.each<Required<NativePlayerSettings>>([
  {
    interfaceLanguage: 'fr',
    preferredAudioLanguage: 'de',
    subtitleMode: 'uiOnForeignAudio',
    subtitleLanguage: 'es',
    forceDecoder: 'software',
    surroundSoundEnabled: true,
    autoplayEnabled: false,
    nextEpisodeTiming: 'beforeEnd',
    nextEpisodeOffset: { value: 90, isPercent: true },
    userAgent: 'VLC',
    videoFit: 'zoom',
  },
  {
    interfaceLanguage: 'en',
    preferredAudioLanguage: 'fr',
    subtitleMode: 'off',
    subtitleLanguage: 'en',
    forceDecoder: 'hardware',
    surroundSoundEnabled: false,
    autoplayEnabled: true,
    nextEpisodeTiming: 'end',
    nextEpisodeOffset: { value: 30, isPercent: false },
    userAgent: 'Orvy',
    videoFit: 'stretch',
  },
])('a TV reads back each setting that the app wrote for it', (settings) => {
  const { settings: written } = JSON.parse(launchText({ settings })) as { settings: JsonObject };
  expect(NativePlayerSettings.fromJson(written)).toEqual(settings);
});
