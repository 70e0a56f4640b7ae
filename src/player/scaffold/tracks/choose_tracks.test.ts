/*
 * Checks the choice of audio and subtitle tracks with tables of wishes and track lists. Each row
 * is one call without any player, and its tracks differ only in what the rule at hand looks at.
 * The selected mark plays the part of what the engine has chosen by itself, which the audio rules
 * keep unless they have a reason to override it.
 */
import { expect, test } from 'vitest';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import { preferredAudioTrack, preferredSubtitleTrack, type TrackWishes } from './choose_tracks.ts';

/**
 * The marks are spread last, so they can override the unselected state.
 */
const track = (
  id: string,
  language?: string,
  title?: string,
  marks: Partial<MediaTrack> = {},
): MediaTrack => ({ id, language, title, isSelected: false, ...marks });
const heard = { isSelected: true };
const byDefault = { isDefault: true };
const french: TrackWishes = { interfaceLanguage: 'fr', subtitleMode: 'uiOnForeignAudio' };
const english: TrackWishes = { ...french, interfaceLanguage: 'en' };

// A track's flaws weigh 8 for a commentary, 4 for another language, 2 for a description and 1 for
// not being the default. So a French "VF AD" weighs 2 + 1 = 3 and wins over a plain English track
// with 4 + 1 = 5. Equal weights leave the first in front. The engine's track still stays if it is
// the same sound as the best one, or if the best one is not in the wanted language and the
// engine's is neither a commentary nor a description.
test.each<[string, TrackWishes, readonly MediaTrack[], string | undefined]>([
  ['the language of the app', french, [track('1', 'eng'), track('2', 'fre')], '2'],
  [
    'the language of the settings',
    { ...french, preferredAudioLanguage: 'en' },
    [track('1', 'fr'), track('2', 'eng')],
    '2',
  ],
  [
    'a language by any of its codes',
    { ...french, preferredAudioLanguage: 'no' },
    [track('1', 'eng'), track('2', 'nob')],
    '2',
  ],
  [
    'a language without codes of its own in the table',
    { ...french, preferredAudioLanguage: 'hr' },
    [track('1', 'eng'), track('2', 'hrv')],
    '2',
  ],
  [
    'a language that only its title tells',
    french,
    [track('1'), track('2', 'und', 'Français')],
    '2',
  ],
  [
    'the sound of the film, and no description for the blind',
    french,
    [track('1', 'fre', 'visual impaired', { isDescribed: true }), track('2', 'fre')],
    '2',
  ],
  [
    'no description that only its title tells, though it plays by default',
    french,
    [track('1', 'fre'), track('2', 'fre', 'Audiodescription', byDefault)],
    '1',
  ],
  [
    'a description where nothing else is in the language',
    french,
    [track('1', 'eng'), track('2', 'fre', 'VF AD')],
    '2',
  ],
  [
    'what plays by default, though the engine prefers the other code',
    english,
    [track('1', 'en', undefined, heard), track('2', 'en-US', undefined, byDefault)],
    '2',
  ],
  [
    'the first where all play by default',
    french,
    [
      track('1', 'fre', undefined, byDefault),
      track('2', 'fra', undefined, { ...heard, ...byDefault }),
    ],
    '1',
  ],
  [
    'the sound of a foreign film rather than what is said about it',
    english,
    [track('1', 'fre'), track('2', 'eng', 'Commentary by the director', heard)],
    '1',
  ],
  [
    'a foreign sound without its description',
    french,
    [track('1', 'eng', undefined, { ...heard, isDescribed: true }), track('2', 'eng')],
    '2',
  ],
  [
    'the quality that the engine has found',
    french,
    [track('1', 'fr'), track('2', 'en'), track('3', 'fr', undefined, heard)],
    '3',
  ],
  [
    'a dub for France',
    french,
    [track('1', undefined, 'VO'), track('2', undefined, 'VFF 5.1')],
    '2',
  ],
  [
    "the engine's choice when no language fits",
    french,
    [track('1', 'eng'), track('2', 'spa', undefined, heard)],
    '2',
  ],
])('%s is heard', (_name, wishes, tracks, id) => {
  expect(preferredAudioTrack(tracks, wishes)?.id).toBe(id);
});

const signs = { isForced: true };
/**
 * The second is forced by its title alone. Cutting the list after it leaves no whole English
 * subtitles, and the answer is then "no" rather than the forced ones.
 */
const subtitles = [track('1', 'fre'), track('2', 'eng', 'Forced'), track('3', 'eng')];

// Here a commentary weighs 4, a signs label 2 and the forced mark 1, so a marked track beats one
// titled "Signs & Songs" when there is nothing better.
test.each<[string, TrackWishes, MediaTrack | undefined, readonly MediaTrack[], string | undefined]>(
  [
    ['whole subtitles with a foreign sound', english, track('1', 'fre'), subtitles, '3'],
    ['none rather than forced ones', english, track('1', 'fre'), subtitles.slice(0, 2), 'no'],
    ['none with a familiar sound', english, track('1', 'eng'), subtitles, 'no'],
    [
      "the viewer's own, whatever the app speaks",
      { ...french, subtitleLanguage: 'en' },
      track('1', 'fre'),
      subtitles,
      '3',
    ],
    [
      'whole ones where untitled others hold only the signs',
      english,
      track('1', 'fre'),
      [track('1', 'eng', undefined, signs), track('2', 'eng')],
      '2',
    ],
    [
      'those marked as forced where there are no others',
      english,
      track('1', 'fre'),
      [track('1', 'eng', 'Signs & Songs'), track('2', 'eng', undefined, signs)],
      '2',
    ],
    [
      'dialogue rather than signs',
      english,
      track('1', 'jpn'),
      [
        track('1', 'eng', 'Signs & Songs'),
        track('2', 'eng', 'Dialogue & Signs'),
        track('3', 'eng'),
      ],
      '2',
    ],
    ['none when switched off', { ...english, subtitleMode: 'off' }, undefined, subtitles, 'no'],
    ['what is there with an unknown sound', english, track('1'), subtitles, undefined],
    ['those for the original, in whatever language', french, track('1', '', 'VO'), subtitles, '1'],
  ],
)('%s', (_name, wishes, audio, tracks, id) => {
  // "no" and undefined are different answers: the first switches subtitles off, the second leaves
  // alone what the engine shows.
  expect(preferredSubtitleTrack(tracks, audio, wishes)).toBe(id);
});
