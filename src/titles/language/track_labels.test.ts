/*
 * Checks what the labels of audio and subtitle tracks are taken to say, mostly with tables of a
 * label and its expected answer. The first table goes the whole way to a language: the tag, then
 * the label, then words for a French version. Later ones put single questions, such as whether a
 * label names a release, and the last tests cover lists of tracks and the folding of accents.
 */
import { expect, test } from 'vitest';
import { normalizeLanguageCode } from '../../core/languages/language_names.ts';
import { foldAccents } from '../../core/letters/fold_accents.ts';
import {
  dedupeTrackLabel,
  hasReleaseTag,
  isCommentaryLabel,
  isDescriptionLabel,
  labelHasUnknownWords,
  languageCodeFor,
  sharedLabel,
} from './track_labels.ts';

// A usable tag wins, so "fre" beats "English", while "und" leaves it to the label. Cutting "HI"
// from "English HI" keeps "English"; cutting it from "HI" leaves nothing, so the whole label is
// read.
test.each([
  ['fre', 'English', 'fr'],
  [undefined, 'Français', 'fr'],
  ['und', 'English (eng)', 'en'],
  [undefined, 'Deutsch AC3', 'de'],
  [undefined, 'Русский', 'ru'],
  [undefined, '中文', undefined],
  [undefined, 'Audio 1', undefined],
  [undefined, 'Movie.Name.2019.1080p.mkv', undefined],
  [undefined, 'ST Français', 'fr'],
  [undefined, 'English (UK)', 'en'],
  [undefined, 'ES Latino', 'es'],
  [undefined, 'Latin American Spanish', 'es'],
  [undefined, 'Norsk Bokmål', 'nb'],
  [undefined, 'Tiếng Việt', 'vi'],
  [undefined, '6 ch', undefined],
  [undefined, '2 Chinese', 'zh'],
  [undefined, '中文CHI', 'zh'],
  [undefined, 'VO', undefined],
  [undefined, 'VO English', 'en'],
  [undefined, 'Piste 2 - VFQ', 'fr'],
  [undefined, 'VO (VF indisponible)', undefined],
  [undefined, 'Anglais (VF indisponible)', undefined],
  [undefined, 'Español (VF)', 'es'],
  [undefined, 'Deutsch, Vf. unbekannt', 'de'],
  [undefined, 'HI', 'hi'],
  [undefined, 'English HI', 'en'],
  [undefined, 'HI 5.1', 'hi'],
  ['hin', 'HI', 'hi'],
])('a track tagged %j and labelled %j is in %j', (tag, label, code) => {
  expect(languageCodeFor(tag, label)).toBe(code);
});

// The label gets its turn only when this gives undefined, so "zxx" must not come back as a code.
test.each([
  [' pt_BR ', 'pt'],
  ['GER', 'de'],
  ['hrv', 'hr'],
  ['nds', 'nds'],
  ['eng,eng', 'en'],
  ['zxx', undefined],
  ['x', undefined],
  ['', undefined],
])('the language tag %j means %j', (tag, code) => {
  expect(normalizeLanguageCode(tag)).toBe(code);
});

test.each([
  ['English 5.1', false],
  ['Français forcé', false],
  ['English Commentary', true],
  ['Deutsch AC3', true],
  ['中文', false],
])('%j says more than its language: %j', (label, more) => {
  expect(labelHasUnknownWords(label)).toBe(more);
});

// "AD" is looked for in the label as written, since folding would lose the capitals that set it
// apart from "ad alta voce".
test.each([
  ['Audio Description', true],
  ['Français - Audiodescription', true],
  ['Deutsch (Hörfilmfassung)', true],
  ['English AD 2.0', true],
  ['Italiano, ad alta voce', false],
  ['Stereo', false],
])('%j tells what is seen: %j', (label, isDescription) => {
  expect(isDescriptionLabel(label)).toBe(isDescription);
});

test.each([
  ['Commentary by the director', true],
  ['Commentaire du réalisateur', true],
  ['Audiokommentar', true],
  ['Isolated Score', true],
  ['Stadium', true],
  ["Director's Cut", false],
])('%j is another sound than that of the film: %j', (label, isOther) => {
  expect(isCommentaryLabel(label)).toBe(isOther);
});

// Without a known tag it takes four parts and no white space: "a.b.c" has three.
test.each([
  ['Movie.2019.1080p.WEB', true],
  ['a.b.c.d', true],
  ['a.b.c', false],
  ['English AC3', false],
  ['', false],
])('%j is the name of a release: %j', (label, isRelease) => {
  expect(hasReleaseTag(label)).toBe(isRelease);
});

test('a title is shared when every track carries it', () => {
  expect(sharedLabel([{ title: 'Stereo' }, { title: ' Stereo ' }])).toBe('Stereo');
  expect(sharedLabel([{ title: 'Stereo' }, { title: '5.1' }])).toBeUndefined();
  expect(sharedLabel([{ title: 'Stereo' }])).toBeUndefined();
  expect(sharedLabel([{}, {}])).toBeUndefined();
});

test('tracks that would read the same are numbered', () => {
  const counts = new Map<string, number>();
  // The detail belongs to the key: "English" with "AC3" is counted by itself, and the third option
  // is the second of its key.
  const options = [{ label: 'English' }, { label: 'English', detail: 'AC3' }, { label: 'English' }];
  expect(options.map((option) => dedupeTrackLabel(option, counts).label)).toEqual([
    'English',
    'English',
    'English 2',
  ]);
});

test('accents and typographic apostrophes do not count', () => {
  expect(foldAccents('  Ça Alors’ ')).toBe("ca alors'");
});
