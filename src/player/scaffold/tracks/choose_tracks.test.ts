import { expect, test } from 'vitest';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import { preferredAudioTrack, preferredSubtitleTrack, type TrackWishes } from './choose_tracks.ts';

const track = (id: string, language?: string, title?: string): MediaTrack => ({
  id,
  language,
  title,
  isSelected: false,
});
const french: TrackWishes = { interfaceLanguage: 'fr', subtitleMode: 'uiOnForeignAudio' };
const english: TrackWishes = { ...french, interfaceLanguage: 'en' };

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
  ['nothing when there is no choice', french, [track('1', 'eng')], undefined],
  ['nothing when no language fits', french, [track('1', 'eng'), track('2', 'spa')], undefined],
])('%s is heard', (_name, wishes, tracks, id) => {
  expect(preferredAudioTrack(tracks, wishes)).toBe(id);
});

const subtitles = [track('1', 'fre'), track('2', 'eng', 'Forced'), track('3', 'eng')];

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
    ['none when switched off', { ...english, subtitleMode: 'off' }, undefined, subtitles, 'no'],
    ['what is there with an unknown sound', english, track('1'), subtitles, undefined],
  ],
)('%s', (_name, wishes, audio, tracks, id) => {
  expect(preferredSubtitleTrack(tracks, audio, wishes)).toBe(id);
});
