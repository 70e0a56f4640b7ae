/*
 * Checks by its outcome which stream starts by itself: the streams of some addons become
 * candidates, these are ranked by the viewer's rules, and the label of the recommended one is
 * compared. An undefined label means that nothing starts without the viewer's choice. The streams
 * mostly differ in a single trait, and the one that must lose often has the earlier place or the
 * larger picture, so that neither can explain the result.
 */
import { expect, test } from 'vitest';
import type { SortingRule } from '../../core/settings/sorting_rule.ts';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { rankStreamCandidates } from '../ranking/rank_stream_candidates.ts';
import { candidatesFromAddon } from './addon_candidates.ts';

const rulesOf = (viewer: string): readonly SortingRule[] => [
  { criterion: 'language', value: viewer },
  { criterion: 'quality' },
];

/** What starts for somebody with these addons, by what each offers. */
function startsFrom(
  addons: readonly (readonly StremioStream[])[],
  { title = 'Lamp', viewer = 'de', rules = rulesOf(viewer) } = {},
) {
  // The place of an addon makes its id, 's0' for the first, and the same id is the key of its
  // priority below.
  const offered = addons.flatMap((streams, place) => {
    const addon = { id: `s${place}`, name: 'Evening', configValues: {} };
    // A stream may bring its own url, as it is spread last; otherwise all streams of an addon
    // share one.
    const known = streams.map((stream) => ({ url: `http://films.test/${place}`, ...stream }));
    return candidatesFromAddon(addon, known, { title, mediaKind: 'movie' });
  });
  const { recommended } = rankStreamCandidates(offered, {
    rules,
    locale: viewer,
    priorities: new Map(addons.map((_, place) => [`s${place}`, place])),
  });
  return recommended?.label;
}

/** What starts for a German whose first addon offers the one stream, and whose second addon the other. */
const startsOf = (first: StremioStream, second: StremioStream | undefined, title?: string) =>
  startsFrom([[first], second ? [second] : []], { title });

/**
 * Names its language and has a modest picture, so a German viewer has little reason to prefer it:
 * it wins only when the other stream is held back.
 */
const english = { name: 'English', title: 'Lamp.2019.720p.WEB 2 GB' };

test.each<[string, StremioStream]>([
  ['a sentence', { name: 'Evening', title: 'Your subscription has expired' }],
  ['two words', { title: 'Abo abgelaufen' }],
  ['a date', { title: 'Abo am 31.12.2026 abgelaufen' }],
  ['a sign', { title: '⚠️ Wartung' }],
  ['what is still to come', { title: 'Searching…' }],
  ['how much of it is there', { title: 'Downloading… 12.5%' }],
  ['a warning about a picture', { title: '❌ 4K needs premium' }],
])('%s takes the place of no film', (_, notice) => {
  // The notice comes from the first addon and still loses.
  expect(startsOf(notice, english)).toMatch('Lamp');
  // Alone it is recommended all the same, as a film with an odd name could look like this.
  expect(startsOf(notice, undefined)).toBeDefined();
});

test('a notice about a film that is called by a year takes its place neither', () => {
  // The film's title occurs in the notice, so finding the title in a text doesn't prove that it is
  // the film.
  expect(startsOf({ title: 'A scene of 1917' }, english, '1917')).toMatch('Lamp');
});

test.each<[StremioStream]>([
  [{ name: 'Trailer 1080p', title: 'Lamp | Trailer' }],
  [{ title: 'Bande-annonce VF' }],
  [{ title: 'Offizieller Trailer Deutsch 35 MB' }],
  [{ title: 'Lamp.2019.Trailer.1080p' }],
  [{ title: 'Featurette 1080p' }],
])('%j starts only by hand', (trailer) => {
  expect(startsOf(trailer, english)).toMatch('Lamp.2019.720p');
  // Stricter than for notices: a trailer doesn't start even when there is nothing else.
  expect(startsOf(trailer, undefined)).toBeUndefined();
});

test.each<[string, StremioStream, string?]>([
  ['tells only its host', { name: 'Streamhut', title: 'Server 2' }],
  ['tells only its picture', { name: 'Streamhut Player', title: '1080p' }],
  ['has a telling name', { name: 'Streamhut', title: 'Trailer Park 1080p' }, 'Trailer Park'],
  ['has its name in German', { name: 'Streamhut', title: 'Ein Licht in der Nacht 1080p' }],
  ['is a clip show', { name: 'Streamhut', title: 'The Clip Show 1080p' }],
])('what %s may well be in German', (_, stream, title) => {
  // The English stream comes first and says so; a stream that names no language must still win for
  // a German viewer. In the third case the film's own title explains the word "Trailer".
  expect(startsOf(english, stream, title)).toMatch('Streamhut');
});

test.each<StremioStream>([
  { name: 'VidHost', title: 'Auto' },
  { name: '[Vidix] Movie' },
  { name: 'Home', title: 'Direct Play' },
  { name: 'voe', title: 'auto' },
  { name: 'VidHost', title: 'The Lord of the Rings' },
])('%j is a film: it starts while others must be fetched or are for Indians', (plain) => {
  // Has the first place and the larger picture, but must be downloaded first.
  const late = { name: '[DB download] Quarry 2160p', title: 'Lamp.2019.2160p.WEB 20 GB' };
  // Given a string, toMatch looks for it as it stands, so the brackets in '[Vidix] Movie' are no
  // pattern.
  expect(startsFrom([[late], [plain]])).toMatch(plain.name!);
  const hindi = { name: plain.name, title: 'Hindi 1080p' };
  expect(startsFrom([[hindi, plain]], { viewer: 'en' })).toBe(startsFrom([[plain]]));
});

test('of two that tell nothing the one that may be a notice starts last', () => {
  const notice = { title: 'Login Required' };
  expect(startsFrom([[notice], [{ name: 'Streamhut' }]], { viewer: 'en' })).toBe('Streamhut');
  const plain = { name: 'VidHost', title: 'Auto' };
  expect(startsFrom([[notice], [plain]])).toMatch('VidHost');
  // Here the notice comes second, so the result doesn't hang on the order of the addons.
  expect(startsFrom([[plain], [{ title: 'Maintenance' }]], { viewer: 'en' })).toMatch('VidHost');
});

test('the notice of the addon that people like best starts before no film', () => {
  // By this rule alone the first addon would win, and with it the notice.
  const rules: readonly SortingRule[] = [{ criterion: 'sourcePriority' }];
  expect(startsFrom([[{ title: 'Login Required' }], [english]], { rules })).toMatch('Lamp');
});

// In the last three pairs the second name has no sign of waiting in itself. Only the mark that the
// first one carries beside the same "DB" gives it away.
test.each([
  ['[DB+] Tow', '[DB download] Tow'],
  ['✅ Tow', '❌ Tow'],
  ['Tow / Ready', 'Tow / Not ready'],
  ['Tow / 9 GB · cached', 'Tow / 20 GB · uncached'],
  ['Tow / ⚡ DB 9 GB', 'Tow / ⬇️ DB 20 GB'],
  ['Tow / Ready to play', 'Tow / Not ready yet'],
  ['[DB⚡] Tow', '[DB] Tow'],
  ['[DB+] Tow', '[DB] Tow'],
  ['Tow (⚡DB)', 'Tow (DB)'],
])('%j starts before %j, which must be fetched first', (...rows) => {
  // "Tow / Not ready" becomes the name "Tow" and a title with "Not ready" on its second line. The
  // late stream gets 2160p and the ready one 1080p, so quality speaks for the wrong one.
  const [ready, late] = rows.map((row, place) => {
    const [name, says = ''] = row.split(' / ');
    return { name, title: `Lamp.2019.${place ? 2160 : 1080}p.WEB\n${says}` };
  });
  expect(startsFrom([[late!, ready!]])).toMatch('1080p');
});

// The reverse of the test above: these signs resemble those of waiting but tell of something else,
// such as the "+" in "HD+" or "EN+FR", an episode called "Not Ready to Leave", or an arrow beside
// "Direct". If one were misread, the 1080p stream would win.
test.each([
  ['[DB+] Tow', '[DB☁️] Tow'],
  ['[FR] ⚡', '[EN]'],
  ['Tow', 'Tow / S01E02 Not Ready to Leave'],
  ['Tow', 'Tow / ⏳ 1h 52m'],
  ['Tow [HD+]', 'Tow [HD]'],
  ['Tow [EN+FR]', 'Tow [EN]'],
  ['Tow', 'Tow / ⬆ 40 ⬇ 3'],
  ['Tow', 'Tow / ⬇️ Direct 2 GB'],
  ['Tow', 'Tow / ⬇️ HD 2 GB'],
  ['Tow', 'Tow / ⬇️ MP4'],
  ['[DE⚡] Tow', '[DE] Tow'],
])('beside %j the larger %j is ready, too', (...rows) => {
  const [small, large] = rows.map((row, place) => {
    const [name, says = ''] = row.split(' / ');
    return { name: `${name} ${place ? 2160 : 1080}p`, title: says };
  });
  expect(startsFrom([[small!, large!]], { viewer: 'en' })).toMatch('2160p');
});

test('an episode that is called like a trailer starts', () => {
  // After an episode number, "Trailer" belongs to the name. The stream is offered alone, so
  // undefined would mean that it was taken for a trailer.
  expect(startsOf({ title: 'S01E02 The Trailer' }, undefined)).toBeDefined();
});

test('of two equal streams the one of the first addon starts', () => {
  // The names are swapped in the second check, so that the choice can't come from them.
  expect(startsOf({ title: '1080p', name: 'A' }, { title: '1080p', name: 'B' })).toMatch('A');
  expect(startsOf({ title: '1080p', name: 'B' }, { title: '1080p', name: 'A' })).toMatch('B');
});

test('of two equal pictures the one without subtitles for others starts', () => {
  // Sound and picture are the same in all three; only the line of subtitles differs.
  const [french, german, several] = ['French Subs', '🇩🇪', '🇫🇷 🇪🇸'].map((subtitles) => ({
    title: `🔊 English\n💬 ${subtitles}\n1080p`,
  }));
  // The viewer is German, so "French Subs" marks a stream made for others, and it loses despite
  // its first place. A list of several languages isn't held against a stream.
  expect(startsOf(french!, several)).toMatch('🇫🇷 🇪🇸');
  expect(startsOf(german!, several)).toMatch('🇩🇪');
});
