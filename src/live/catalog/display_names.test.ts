/*
 * Pins down how raw channel and group names become the ones people read. Some functions judge or
 * clean one name alone; the `disambiguate` ones and `liveChannelDisplayNames` take a whole list
 * and put back, or add, what tells equal names apart. The cases come in near pairs that differ in
 * one detail, so loosening a rule for one name tends to break its neighbour.
 */
import { expect, test } from 'vitest';
import { looksAdult } from '../../titles/channels/adult_names.ts';
import { isSeparatorEntry } from '../../titles/channels/separator_entry.ts';
import { trimChannelDecorations } from '../../titles/channels/trim_channel_decorations.ts';
import {
  cleanChannelName,
  cleanGroupName,
  disambiguateChannelNames,
  disambiguateGroupNames,
  liveChannelDisplayNames,
} from './display_names.ts';
import { channelOf } from './testing/channels.ts';

// A prefix goes only where it reads as one: `GER - RTL` loses it, but `FRA - GER` keeps both
// sides, as a match between two would. `FR| FRA - TUN HD` therefore loses just the outer prefix
// and the quality. Names that would end up empty, such as `HD` or `┃US┃`, stay as they are.
test.each([
  ['[FR] Info 24 HD', 'Info 24'],
  ['FR| Info 24 HD', 'Info 24'],
  ['FR: Cinema+ FHD', 'Cinema+'],
  ['| Sport 1 SD', 'Sport 1'],
  ['┃FR┃ TF1 HD', 'TF1'],
  ['[UK] BBC ONE FHD', 'BBC ONE'],
  ['┃UK┃ BBC ONE FHD', 'BBC ONE'],
  ['UK - BBC ONE FHD', 'BBC ONE'],
  ['EXYU: Pink', 'Pink'],
  ['BE-FR: LA UNE', 'LA UNE'],
  ['┃BE FR┃ LA UNE HD', 'LA UNE'],
  ['EX-YU: RTS 1', 'RTS 1'],
  ['UK 4K: BBC ONE', 'BBC ONE'],
  ['BE-ONE: CINEMA', 'BE-ONE: CINEMA'],
  ['BR (DE) HD', 'BR (DE)'],
  ['SKY: Cinema', 'SKY: Cinema'],
  ['AL-JAZEERA', 'AL-JAZEERA'],
  ['AL - JAZEERA', 'AL - JAZEERA'],
  ['HR - FERNSEHEN', 'HR - FERNSEHEN'],
  ['BR - FERNSEHEN SÜD HD', 'BR - FERNSEHEN SÜD'],
  ['KAN | 11', 'KAN | 11'],
  ['ISR - KAN 11', 'KAN 11'],
  ['FRA - GER', 'FRA - GER'],
  ['ITA - ESP 21:00', 'ITA - ESP 21:00'],
  ['FR| FRA - TUN HD', 'FRA - TUN'],
  ['GER - RTL', 'RTL'],
  ['ESP - SOL MÚSICA HD', 'SOL MÚSICA'],
  ['ARA - KSA SPORTS 1', 'KSA SPORTS 1'],
  ['TUR - TJK TV', 'TJK TV'],
  ['LAT - ARG TELEFE', 'ARG TELEFE'],
  ['LAT - EST FHD', 'LAT - EST'],
  ['[UK] [SKY] CINEMA', '[SKY] CINEMA'],
  ['┃US┃', '┃US┃'],
  ['FR ▸ TF1', 'TF1'],
  ['(FR) TF1 [HD/SD]', 'TF1'],
  ['TF1 - HD', 'TF1'],
  ['TF1 FULL HD', 'TF1'],
  ['FR: +Foot', '+Foot'],
  ['★ Star TV ★', 'Star TV'],
  ['⭐️ Star TV ⭐️', 'Star TV'],
  ['HD', 'HD'],
  ['##### FR 4K #####', '##### FR 4K #####'],
  ['--- FRANCE ---', '--- FRANCE ---'],
  ['Fréquence Plus', 'Fréquence Plus'],
  ['ᴺᴱᵂ', 'NEW'],
  ['ꜱᴘᴏʀᴛ ₂', 'SPORT 2'],
  ['ᴏғғɪᴄᴇ', 'OFFICE'],
  ['Таңғы ᴺᴱᵂ', 'Таңғы NEW'],
  ['Қоңғұр ᴺᴱᵂ', 'Қоңғұр NEW'],
  ['𝐒𝐩𝐨𝐫𝐭 𝟏', 'Sport 1'],
  ['CafÃ©', 'Café'],
  ['Ã‰ric', 'Ã‰ric'],
  ['Château', 'Château'],
])('the channel %j is shown as %j', (name, shown) => {
  expect(cleanChannelName(name)).toBe(shown);
});

// `News HD` and `FR| News SD` both clean to `News`, so their quality returns; `Sport HD` has no
// rival and loses it. A quality that returns is written in capitals: `uhd` becomes `UHD`.
test('channels of a list keep the quality that alone tells them apart', () => {
  const names = ['News HD', 'FR| News SD', 'Sport HD', 'Film 4K', 'Film uhd', 'Film'];
  const shown = ['News HD', 'News SD', 'Sport', 'Film 4K', 'Film UHD', 'Film'];
  expect(disambiguateChannelNames(names)).toEqual(shown);
});

// All three ESPN channels are HD, so quality can't part them and the country is appended. The two
// Arte channels share a country, so there it is the quality that returns.
test('channels of a list keep the country that alone tells them apart', () => {
  const names = ['┃US┃ ESPN HD', '[NL] ESPN HD', 'ESPN HD', 'FR| Arte HD', 'FR: Arte SD'];
  const shown = ['ESPN · US', 'ESPN · NL', 'ESPN', 'Arte HD', 'Arte SD'];
  expect(disambiguateChannelNames(names)).toEqual(shown);
  expect(disambiguateChannelNames(['TR: Nat Geo', 'Nat Geo'])).toEqual(['Nat Geo · TR', 'Nat Geo']);
});

// The source name is trimmed before use, and an empty one adds nothing. When both sources are
// called the same, a suffix would not help and is left out.
test('channels of one name are told apart by their sources', () => {
  const shown = (...sourceNames: string[]) =>
    liveChannelDisplayNames(sourceNames.map((sourceName) => channelOf('News', { sourceName })));
  expect(shown('A', ' B', '')).toEqual(['News · A', 'News · B', 'News']);
  expect(shown('A', 'A')).toEqual(['News', 'News']);
  // The prefix would tell these two apart as well, but across sources the source's name is used
  // instead.
  const ofTwo = [channelOf('FR| TF1', { sourceName: 'A' }), channelOf('TF1', { sourceName: 'B' })];
  expect(liveChannelDisplayNames(ofTwo)).toEqual(['TF1 · A', 'TF1 · B']);
});

// Names are compared without regard to case, so `SPORT` and `Sport` clash and keep their prefixes.
// `AR| Kids` and `AR| KIDS` clash too, but their prefix is the same and goes.
test('groups of a list keep the prefix that alone tells them apart', () => {
  const names = ['|FR| SPORT', 'BE| Sport', 'FR| TNT', 'fr| TNT', 'AR| Kids', 'AR| KIDS', 'Film'];
  const shown = ['FR| SPORT', 'BE| Sport', 'TNT', 'fr| TNT', 'Kids', 'KIDS', 'Film'];
  expect(disambiguateGroupNames(names)).toEqual(shown);
});

// Small letters make no prefix, so `fr | Sports` stays whole. `Ungrouped` must come through
// unchanged, because the label is translated by comparing the cleaned name.
test.each([
  ['FR | Sports HD/SD', 'Sports'],
  ['fr | Sports', 'fr | Sports'],
  ['[VIP] Cinéma', 'Cinéma'],
  ['Movies | TV', 'Movies'],
  ['Ungrouped', 'Ungrouped'],
  ['UK - ', 'UK -'],
])('the group %j is shown as %j', (name, shown) => {
  expect(cleanGroupName(name)).toBe(shown);
});

// One star on each side is decoration, two are a separator. A run of stars counts in front of a
// name, but not when it only follows one.
test.each([
  ['==========', true],
  ['##### SPORTS #####', true],
  ['***', true],
  ['▬▬▬ FRANCE SPORT ▬▬▬', true],
  ['━━━ FRANCE ━━━', true],
  ['╔═══ FRANCE ═══╗', true],
  ['___ FRANCE ___', true],
  ['┃FR┃ M6', false],
  ['★★ SPORTS ★★', true],
  ['★★★★★', true],
  ['★★UK★★', true],
  ['★★★ UK', true],
  ['★ Sport 1 ★', false],
  ['M6 ★★★', false],
  ['|FR| M6 ★★★', false],
  ['3+', false],
  ['A-Z', false],
  ['Info 24', false],
  ['   ', false],
])('%j only separates channels: %j', (name, separates) => {
  expect(isSeparatorEntry(name)).toBe(separates);
});

// Words count as a whole: `Essex` and `Adulting` merely contain a telling part.
test.each([
  ['XXX Gold', true],
  ['Adultes', true],
  ['Canal 18+', true],
  ['PORN', true],
  ['Érotique', true],
  ['Cine erótico', true],
  ['Essex', false],
  ['Sussex TV', false],
  ['Adulting', false],
  [undefined, false],
])('%j is for adults: %j', (name, adult) => {
  expect(looksAdult(name)).toBe(adult);
});

// A name made of nothing but signs keeps them, so that it isn't stored empty.
test.each([
  [' -=| Info   24 |=- ', 'Info 24'],
  [' ##### ', '#####'],
])('the channel %j is stored as %j', (name, bare) => {
  expect(trimChannelDecorations(name)).toBe(bare);
});
