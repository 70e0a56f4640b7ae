/*
 * Pins how labels and details come out of language, title, channels, codec and forced marks, with
 * the app's own English and French texts. Whole lists go in, because a label also depends on the
 * track's neighbours: on a title they share, on its position and on labels already given.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { buildTrackOptions } from './track_options.ts';

const { playerControls: words } = lookupOrvyL10n('en');

test('labels tell tracks apart, whatever their titles are', () => {
  const options = buildTrackOptions(
    'audio',
    [
      { language: 'fre', title: 'Français', channels: 2, codec: 'aac' },
      { language: 'fre', title: 'Français (Canada)', channels: 6, codec: 'A_AC3/eac3' },
      { language: 'eng', title: 'The.Lamp.2020.1080p.x264' },
      { language: 'eng', title: 'Forced' },
      { language: 'eng' },
      { language: 'ger', isForced: true },
      { language: 'ger' },
      { title: 'VO' },
      { title: 'Commentary', channels: 3 },
      {},
    ],
    words,
  );
  // A known language is the label, and the title moves to the detail only when it adds something.
  // Of 'A_AC3/eac3' the part after the last slash counts, three channels have no layout name and
  // read '3ch', and the empty track stands tenth.
  expect(options.map(({ label, detail }) => [label, detail])).toEqual([
    ['Français', '2.0 · AAC'],
    ['Français', 'Français (Canada) · 5.1 · EAC3'],
    ['English', undefined],
    ['English (forced)', undefined],
    ['English 2', undefined],
    ['Deutsch (forced)', undefined],
    ['Deutsch', undefined],
    ['VO', undefined],
    ['Commentary', '3ch'],
    ['Track 10', undefined],
  ]);
});

test('a title that all tracks share is no label', () => {
  const options = buildTrackOptions('audio', [{ title: 'The Lamp' }, { title: 'The Lamp' }], words);
  // The shared title is dropped, and without a language only the position is left.
  expect(options.map(({ label }) => label)).toEqual(['Track 1', 'Track 2']);
});

test("what marks a track without a title is said in the viewer's language, but a sound called HI is Hindi", () => {
  const { playerControls } = lookupOrvyL10n('fr');
  const subtitles = [
    { language: 'fre', title: 'hearing impaired' },
    { title: 'hearing impaired' },
    { language: 'eng', title: 'HI' },
    { language: 'hin', title: 'HI' },
    { title: 'HI' },
  ];
  const sounds = [{ language: 'fre', title: 'visual impaired', codec: 'ac3' }, { title: 'HI' }];
  const options = [
    ...buildTrackOptions('subtitle', subtitles, playerControls),
    ...buildTrackOptions('audio', sounds, playerControls),
  ];
  // In the fourth subtitle HI merely repeats the language's own code, so no detail remains.
  expect(options.map(({ label, detail }) => [label, detail])).toEqual([
    ['Français', 'Pour sourds et malentendants'],
    ['Pour sourds et malentendants', undefined],
    ['English', 'Pour sourds et malentendants'],
    ['हिन्दी', undefined],
    ['Pour sourds et malentendants 2', undefined],
    ['Français', 'Audiodescription · AC3'],
    ['हिन्दी', undefined],
  ]);
});
