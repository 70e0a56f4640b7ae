/*
 * Checks the launch payload as text, since the form of numbers, the names of keys and their order
 * all count. A shared helper fills in a default launch, builds the payload and writes it with
 * jsonText, and a test overrides just the parts it is about. Covered are a channel with the app's
 * rail, a film with other streams, and settings that are written and read back.
 */
import { expect, test } from 'vitest';
import { activeProfileProvider } from '../../account/profiles/profile_session.ts';
import { profileOf } from '../../account/profiles/testing/profile_of.ts';
import { StreamOrigin } from '../../catalog/candidates/stream_origin.ts';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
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

/**
 * Given to the channel and the film alike. The channel's recovery still comes out as null while
 * the film's is filled in, so an identity alone doesn't bring one.
 */
const identity = { provider: 'tmdb', mediaType: 'movie', contentId: '603' };

/**
 * The given launch is spread last and replaces a default whole: labels of { play: 'Lire' } leave
 * that one word, not the French set with one word changed.
 */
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
  // The request is live, so startHeld stays true in the text; the film in the next test asks for
  // it as well and gets false.
  const request = channelFor('one.ts', { startHeld: true, identity });
  const text = launchText({ request, appRail: await buildNativeAppRailSpec(providers) });
  // These are looked for in the raw text because parsing would hide what matters: 80.0 would come
  // back as 80. The long font size is matched digit for digit, so rounding it on the way would
  // fail here.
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
  // Adding or removing a label changes this count. Were l10n no object, the value would be false,
  // which has no length, and the expectation would fail.
  expect(isJsonObject(l10n) && Object.keys(l10n)).toHaveLength(52);
});

test('a film brings its place and other streams, each key by the name and in the order that players know', () => {
  // The same object goes into the candidate through fromJson and is expected again in the text, so
  // its round trip is checked too, with the order of its keys.
  const origin = {
    sourceId: 'addon',
    type: 'movie',
    titleId: 'tt1',
    title: 'Lamp',
    name: '4K',
    at: 7,
  };
  // This candidate fills the optional fields that the next one leaves out, so together they show
  // both the written value and what takes its place when there is none.
  const told = candidateOf('told', {
    origin: StreamOrigin.fromJson(origin),
    language: 'fr',
    likelyLanguage: 'en',
    isSubtitled: true,
    offer: { place: 0, mustBeFetched: true },
    qualityLabel: '4K',
    sizeBytes: 9,
    headers: { Referer: 'http://films.test' },
  });
  // Confidence is set to undefined outright, since the helper otherwise gives a value: the first
  // stream sets none and is expected with 0.99.
  const untold = candidateOf('untold', { confidence: undefined, matchKind: 'titleFallback' });
  // The position has a fraction on purpose: 1999.9 must come out as 1999, not as 2000.
  const place = { resumePosition: 1999.9, runningTime: 60_000, startHeld: true };
  const request = requestFor('film.mkv', { identity, ...place });
  const labels = { play: 'Lire' };
  const text = launchText({ request, alternates: [told, untold], labels, loaderFrame: 1.5 });
  // Keys stand in the order in which the payload is built, so moving one there means moving it
  // here. The rail, the film's origin and the second stream's origin are undefined, and such
  // members are dropped, not written as null.
  const written = {
    sessionId: 'session',
    schemaVersion: 12,
    playback: {
      url: 'http://partner.test/film.mkv',
      title: 'film.mkv',
      subtitle: null,
      isLive: false,
      protocol: 'progressive',
      headers: {},
      resumeMs: 1999,
      runningTimeMs: 60_000,
      candidateId: 'film.mkv',
      sourceId: 'source',
      posterUrl: null,
      isEpisode: false,
      recovery: {
        identity: {
          provider: 'tmdb',
          mediaType: 'movie',
          contentId: '603',
          seasonNumber: null,
          episodeNumber: null,
        },
        title: 'film.mkv',
        sourceId: 'source',
        sourceName: null,
        candidateId: 'film.mkv',
      },
      liveZapEnabled: false,
      liveGuideEnabled: false,
      liveBrowseEnabled: false,
      liveZapHistoryEnabled: false,
      startHeld: false,
    },
    alternates: [
      {
        candidateId: 'told',
        label: 'told',
        streamUrl: 'http://films.test/told.mkv',
        origin,
        sourceName: 'Home',
        language: 'fr',
        likelyLanguage: 'en',
        isSubtitled: true,
        mustBeFetched: true,
        quality: '4K',
        sizeBytes: 9,
        confidence: 0.99,
        isSure: true,
        protocol: 'progressive',
        headers: { Referer: 'http://films.test' },
      },
      {
        candidateId: 'untold',
        label: 'untold',
        streamUrl: 'http://films.test/untold.mkv',
        sourceName: 'Home',
        language: '',
        likelyLanguage: null,
        isSubtitled: false,
        mustBeFetched: false,
        quality: null,
        sizeBytes: null,
        confidence: null,
        isSure: false,
        protocol: 'progressive',
        headers: {},
      },
    ],
    settings: {
      interfaceLanguage: 'fr',
      preferredAudioLanguage: null,
      subtitleMode: 'off',
      forceDecoder: 'auto',
      surroundSoundEnabled: false,
      autoplayEnabled: true,
      nextEpisodeTiming: 'end',
      nextEpisodeOffset: '60s',
      userAgent: null,
      videoFit: 'fit',
      subtitleLanguage: null,
    },
    l10n: { play: 'Lire' },
    handoff: { loaderFrameMicros: 1500 },
  };
  // Compared as strings, since comparing parsed objects would accept another order of keys.
  // JSON.stringify can be the measure here because no Real is in this payload.
  expect(text).toBe(JSON.stringify(written));
});

// Required makes the type check complain when a new setting is missing here. The two rows differ
// in every field, so a setting that always reads back as one fixed value is caught.
test.each<Required<NativePlayerSettings>>([
  {
    interfaceLanguage: 'fr',
    preferredAudioLanguage: 'de',
    subtitleMode: 'uiOnForeignAudio',
    subtitleLanguage: 'es',
    decoder: 'software',
    surroundSoundEnabled: true,
    autoplay: false,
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
    decoder: 'hardware',
    surroundSoundEnabled: false,
    autoplay: true,
    nextEpisodeTiming: 'end',
    nextEpisodeOffset: { value: 30, isPercent: false },
    userAgent: 'Orvy',
    videoFit: 'stretch',
  },
])('a TV reads back each setting that the app wrote for it', (settings) => {
  const { settings: written } = JSON.parse(launchText({ settings })) as { settings: JsonObject };
  // This proves that writing and reading agree with each other, not that the names are those a
  // player expects; the film's text above pins the names.
  expect(NativePlayerSettings.fromJson(written)).toEqual(settings);
});
