/*
 * Checks which picture and sound are picked when the line carries a multiple or a share of what
 * plays now. The helpers number tracks from 1 in list order, and the expected ids refer to those
 * places.
 */
import { expect, test } from 'vitest';
import type { MediaTrack } from '../../../platform/media/media_state.ts';
import { fittingPicture } from './fitting_picture.ts';

const SMALL = 640 * 360;
const MIDDLE = 1280 * 720;
const LARGE = 1920 * 1080;

/**
 * The large picture is the one that plays, unless a row moves the selection.
 */
const pictures = (...sizes: (number | undefined)[]): MediaTrack[] =>
  sizes.map((pixels, index) => ({ id: `${index + 1}`, pixels, isSelected: pixels === LARGE }));

const sounds = (...languages: string[]): MediaTrack[] =>
  languages.map((language, index) => ({ id: `${index + 1}`, language, isSelected: index === 0 }));

const ladder = pictures(LARGE, MIDDLE, SMALL);
const own = sounds('fr', 'fr', 'fr');
const selectLast = (tracks: readonly MediaTrack[]): MediaTrack[] =>
  tracks.map((track, index) => ({ ...track, isSelected: index === tracks.length - 1 }));

// At 0.8 the limit is 2_073_600 * 0.8 = 1_658_880 pixels, so 1280 * 720 fits. The sound moves as
// many places as the picture, counted among equal sounds only: with French at 1, 3 and 5, two
// steps lead to 5. With a single French sound the step finds nothing and the heard one stays.
test.each([
  ['the largest that fits', ladder, own, 0.8, { video: '2', audio: '2' }],
  ['a much smaller one for a much slower line', ladder, own, 0.24, { video: '3', audio: '3' }],
  ['the smallest where none fits', ladder, own, 0.01, { video: '3', audio: '3' }],
  [
    'its own sound where one more comes alone',
    ladder,
    sounds('fr', 'fr', 'fr', 'fr'),
    0.8,
    { video: '2', audio: '2' },
  ],
  [
    'the sound that all have in common',
    ladder,
    sounds('fr', 'en'),
    0.8,
    { video: '2', audio: '1' },
  ],
  [
    'the same language',
    ladder,
    sounds('fr', 'en', 'fr', 'en', 'fr', 'en'),
    0.24,
    { video: '3', audio: '5' },
  ],
  [
    'the largest for a line that has become good',
    selectLast(ladder),
    selectLast(own),
    20,
    { video: '1', audio: '1' },
  ],
  ['what plays where the next one is too large', selectLast(ladder), own, 3, undefined],
  ['no picture without a size', pictures(LARGE, undefined), own, 0.8, undefined],
  ['nothing where the smallest plays', pictures(LARGE), own, 0.2, undefined],
])('%s', (_name, video, audio, times, expected) => {
  const tracks = { video, audio, subtitle: [] };
  expect(fittingPicture({ hasParts: true, tracks }, times)).toEqual(expected);
  // Whole programmes lie side by side there.
  expect(fittingPicture({ hasParts: false, tracks }, times)).toBeUndefined();
});
