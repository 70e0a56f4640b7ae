/*
 * Checks the small texts and figures shown with a live channel: initials and their colour, the
 * line on its origin, its number and the progress of a programme. Each case goes straight into a
 * function and needs no catalogue.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { programmeProgress } from '../epg/programme_progress.ts';
import { channelInitials, channelInitialsColor } from '../views/channel_initials.ts';
import { liveChannelSubtitle, shownChannelNumber } from './channel_labels.ts';
import { channelOf } from './testing/channels.ts';

// A single word gives its first three letters, several give one each up to three; words of mere
// signs are skipped, and `TV` stands in when nothing is left.
test.each([
  ['Cinema', 'CIN'],
  ['Star plus sport 2', 'SPS'],
  ['Rock Music', 'RM'],
  ['123 Live', '1L'],
  [' été - 24 ', 'É2'],
  ['القناة الأولى', 'اا'],
  ['--- !', 'TV'],
  ['', 'TV'],
])('a channel called "%s" has the initials %s', (name, initials) => {
  expect(channelInitials(name)).toBe(initials);
});

// `a` and `A` differ in colour, so the case of a name must not be evened out first.
test('initials stand on a colour of the name as it is written', () => {
  expect(['', 'a', 'A', '😀'].map(channelInitialsColor)).toEqual([
    '#40345f',
    '#573248',
    '#40345f',
    '#573248',
  ]);
});

// A blank source name must leave no dangling bullet.
test.each([
  [{ groupName: 'Ungrouped' }, 'Ungrouped', 'Sans groupe'],
  [{ groupName: 'FR | Infos', sourceName: ' ChÃ¢teau ' }, 'Infos • Château', 'Infos • Château'],
  [{ groupName: '|FR| CANAL+' }, 'CANAL+', 'CANAL+'],
  [{ groupName: 'News', sourceName: '  ' }, 'News', 'News'],
])('a channel of %j says where it comes from', (values, english, french) => {
  const channel = channelOf('c', values);
  expect(liveChannelSubtitle(lookupOrvyL10n('en'), channel)).toBe(english);
  expect(liveChannelSubtitle(lookupOrvyL10n('fr'), channel)).toBe(french);
});

// A missing number counts as 0 and so falls below the range of 1 to 9999.
test.each([
  [7, 7],
  [9999, 9999],
  [10_000, undefined],
  [0, undefined],
  [-1, undefined],
  [undefined, undefined],
])('of a channel with the number %s people read %s', (channelNumber, shown) => {
  expect(shownChannelNumber(channelOf('News HD', { channelNumber }))).toBe(shown);
});

// From 20:00 to 21:00, 15 of 60 minutes are over: 0.25. Without an end or a length there is no
// share.
test.each([
  ['20:00', '21:00', 0.25],
  ['20:15', '21:00', 0],
  ['20:30', '21:00', 0],
  ['19:00', '20:00', 1],
  ['20:00', '20:00', undefined],
  ['20:00', undefined, undefined],
])('of a programme from %s to %s, %s is over at 20:15', (start, end, share) => {
  const at = (time: string) => new Date(`2026-03-05T${time}:00Z`);
  expect(programmeProgress(at(start), end ? at(end) : undefined, at('20:15'))).toBe(share);
});
