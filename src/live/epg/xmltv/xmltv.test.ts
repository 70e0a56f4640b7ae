/*
 * Checks how guides are read, mostly from end to end: `read` sends a document through
 * `XmlEventReader` and `XmltvEventParser` into a `GuideCollector`, and the tests look at the
 * channels, programmes and counts that come out. `programme` writes the elements for it. Times are
 * also tested alone, and the limit on channels directly at the collector, without any XML.
 */
import { describe, expect, test } from 'vitest';
import { GuideCollector } from './guide_collector.ts';
import type { GuideProgramme, GuideSnapshot } from './guide_snapshot.ts';
import { parseXmltvTime } from './parse_xmltv_time.ts';
import { XmlEventReader } from './xml_event_reader.ts';
import { XmltvEventParser } from './xmltv_event_parser.ts';

/**
 * Some tests write this day and hour out in their documents, so they have to change together with
 * it.
 */
const now = new Date('2026-03-05T20:00:00Z');
const DAY_MS = 24 * 3_600_000;

interface ReadOptions {
  readonly maxProgrammes?: number;
  /**
   * In bytes, not letters. Without it the whole document is one piece, as the first step by
   * `Infinity` ends the loop.
   */
  readonly pieceLength?: number;
}

function read(
  document: string | Uint8Array,
  { maxProgrammes, pieceLength = Infinity }: ReadOptions = {},
): GuideSnapshot & { readonly programmes: readonly GuideProgramme[] } {
  const bytes = typeof document === 'string' ? new TextEncoder().encode(document) : document;
  const collector = new GuideCollector(now, maxProgrammes);
  const reader = new XmlEventReader(new XmltvEventParser(collector));
  for (let at = 0; at < bytes.length; at += pieceLength) {
    reader.write(bytes.slice(at, at + pieceLength));
  }
  reader.end();
  return { ...collector.snapshot(), programmes: collector.takeProgrammes() };
}

/** A programme from now on, for an hour. */
function programme(content: string, channel = 'a', start = now.getTime(), lengthMs = 3_600_000) {
  // "2026-03-05T20:00:00.000Z" becomes "20260305200000": all but digits goes, then the
  // milliseconds. No zone is written, so the time is read as UTC.
  const [from, to] = [start, start + lengthMs].map((ms) =>
    new Date(ms).toISOString().replace(/\D/g, '').slice(0, 14),
  );
  // Both kinds of quotes are used on purpose: the test of attributes without blanks looks for one
  // right after the other.
  return `<programme start="${from}" stop='${to}' channel="${channel}">${content}</programme>`;
}

// The last two of three digits are minutes, so "+530" is 5:30 and 06:30 becomes 01:00. "Cellar" is
// looked up as a whole word and doesn't count as CET. Hour 24 carries over into the next year,
// while a dash where the month should be makes the time undefined.
test.each([
  ['20260305210000 +0100', '2026-03-05T20:00:00Z'],
  ['20240315063000 -0500', '2024-03-15T11:30:00Z'],
  [' 202403150630', '2024-03-15T06:30:00Z'],
  ['202403150630 +0130', '2024-03-15T05:00:00Z'],
  ['20240315063000Z', '2024-03-15T06:30:00Z'],
  ['20240315063000 utc', '2024-03-15T06:30:00Z'],
  ['20240315063000 +01:00', '2024-03-15T05:30:00Z'],
  ['20240315063000 +01', '2024-03-15T05:30:00Z'],
  ['20240315063000 +530', '2024-03-15T01:00:00Z'],
  ['20240315063000 -5:30', '2024-03-15T12:00:00Z'],
  ['20240315063000 +1', '2024-03-15T05:30:00Z'],
  ['20240315063000 CET', '2024-03-15T05:30:00Z'],
  ['202403150630 est', '2024-03-15T11:30:00Z'],
  ['20240315063000 Cellar', '2024-03-15T06:30:00Z'],
  ['20241231240000', '2025-01-01T00:00:00Z'],
  ['2024-03-15 06:30', undefined],
  ['', undefined],
])('the time "%s" is %s', (text, time) => {
  expect(parseXmltvTime(text)).toBe(time && Date.parse(time));
});

describe('what guides get wrong', () => {
  // In "a<b" the next "<" comes before any ">", so the first one is told as text. With the open
  // quote of the icon, the tag ends at the first ">" seen inside the quote once a "<" follows. In
  // "x>y" the quote does close, and that ">" is forgotten again. Entities are decoded once only:
  // "&amp;#233;" stays "&#233;".
  test.each([
    ['a wrong end tag', '<title>News</titel><desc>All day</desc>', 'News', 'All day'],
    ['text like markup', '<title>I <3 R&B <!</title>', 'I <3 R&B <!'],
    ['a bare "<" before a letter', '<title>a<b</title>', 'a<b'],
    [
      'unknown entities',
      '<title>A&nbsp;B &amp;#233; &#233;&#xE9; &#xD800;</title>',
      'A&nbsp;B &#233; éé &#xD800;',
    ],
    ['CDATA', '<title><![CDATA[1 < 2 &amp; ]]]]>&gt;</title>', '1 < 2 &amp; ]]>'],
    ['an empty first title', '<title/><title lang="x>y">Late</title><title>Later</title>', 'Late'],
    ['a quote that nobody closed', '<icon src="x></icon><title>Here</title>', 'Here'],
    ['a processing instruction', '<title>One<?page next="x"?> more</title>', 'One more'],
    ['a comment', '<title>One<!-- </title> & "two --></title>', 'One'],
  ])('%s is survived, however the text arrives', (_name, content, title, description?: string) => {
    // The second programme shows that the reader has found its way out of the broken part.
    const document = `<tv>${programme(content)}${programme('<title>Next</title>', 'b')}</tv>`;
    // Single bytes cut each tag, comment and entity at every possible place, so whatever is
    // unfinished has to wait for the next piece.
    for (const pieceLength of [Infinity, 7, 1]) {
      const { programmes } = read(document, { pieceLength });
      expect(programmes).toMatchObject([{ title, description }, { title: 'Next' }]);
    }
  });

  test('attributes without a blank between them are apart', () => {
    const document = programme('<title>News</title>').replaceAll(/(["']) /g, '$1');
    // Makes sure that the blanks are really gone; otherwise the test would pass without testing
    // anything.
    expect(document).toContain(`"stop='`);
    expect(read(document).programmes).toMatchObject([{ channelKey: 'a', title: 'News' }]);
  });

  test('a channel name that nobody closed does not swallow the titles', () => {
    const { channels, programmes } = read(
      `<channel id=" a "><display-name>One</name></channel>${programme('<title>News</title>')}`,
    );
    expect(channels).toEqual([{ channelId: 'a', displayNames: ['One'] }]);
    expect(programmes).toMatchObject([{ title: 'News' }]);
  });

  test('a document that stops within a tag is an error', () => {
    // The open tag stays behind as the rest, which begins with "<", and that makes `end` throw.
    expect(() => read(`<tv>${programme('<title>News</title>')}<programme start="2026`)).toThrow(
      SyntaxError,
    );
  });
});

test('channels keep their names in order, without those that are blank or come again', () => {
  const { channels } = read(`
    <channel id="a"><display-name>One</display-name><display-name> One </display-name>
      <display-name> </display-name><display-name>1</display-name></channel>
    <channel id=" "><display-name>Nobody</display-name></channel>
    <channel id="b"/><channel id="a"><display-name>Uno</display-name></channel>`);
  // The two entries for "a" are not merged, and a channel without names is kept.
  expect(channels).toEqual([
    { channelId: 'a', displayNames: ['One', '1'] },
    { channelId: 'b', displayNames: [] },
    { channelId: 'a', displayNames: ['Uno'] },
  ]);
});

test("channels without end don't fill the memory", () => {
  // The limit isn't exported, so its number is repeated below and has to follow any change there.
  const collector = new GuideCollector(now);
  for (let number = 0; number < 600_000; number++) collector.addChannel(`${number}`, []);
  expect(collector.snapshot().channels).toHaveLength(500_000);
});

test('the first text of each kind counts, and a rating only inside its element', () => {
  const { programmes } = read(
    programme(`<title>T</title><star-rating><value>5/5</value></star-rating><category>One</category>
      <category>Two</category><episode-num>S1</episode-num><rating><value> -10 </value></rating>`),
  );
  // The star rating comes first in the document, so taking just any value would give "5/5".
  expect(programmes).toMatchObject([{ genre: 'One', episode: 'S1', rating: '-10' }]);
});

test('programmes of a week before and after are kept', () => {
  const title = '<title>T</title>';
  const at = now.getTime();
  // The window is open at its end: a start exactly seven days ahead is too late, one a second
  // earlier is kept. "long" began before the window but ends within it, which is enough. "endless"
  // has no successor to end it and so never gets among the programmes.
  const { programmes, droppedCount } = read(
    [
      programme(title, 'late', at + 7 * DAY_MS - 1000),
      programme(title, 'too late', at + 7 * DAY_MS),
      programme(title, 'long', at - 8 * DAY_MS, 8 * DAY_MS + 1000),
      programme(title, 'old', at - 8 * DAY_MS),
      programme(title, 'empty', at, 0),
      programme(title, 'now', at),
      programme('', 'nameless'),
      programme(title, ' '),
      `<programme start="20260305200000" channel="endless">${title}</programme>`,
    ].join('\n'),
  );
  expect(programmes.map(({ channelKey, startMs }) => [channelKey, startMs - at])).toEqual([
    ['late', 7 * DAY_MS - 1000],
    ['long', -8 * DAY_MS],
    ['now', 0],
  ]);
  // Only a full guide counts what it drops; what is left out for its time, title or channel isn't
  // counted.
  expect(droppedCount).toBe(0);
});

test('a programme without an end lasts until the next one of its channel', () => {
  const endless = (time: string, channel = 'a'): string =>
    `<programme start="20260305${time}" channel="${channel}"><title>${time}</title></programme>`;
  const { programmes, programmeCount } = read(
    endless('2000') + endless('2000', 'b') + endless('2130') + endless('2200'),
  );
  const minutes = programmes.map(({ title, startMs, endMs }) => [
    title,
    (endMs - startMs) / 60_000,
  ]);
  // The one at 22:00 and that of channel "b" are missing, as nothing later on their own channel
  // ends them.
  expect(minutes).toEqual([
    ['2000', 90],
    ['2130', 30],
  ]);
  expect(programmeCount).toBe(2);
});

test('texts that are no UTF-8 are in Latin-1, each for itself', () => {
  const document = programme('<title>Soirée</title><desc>Cinéma</desc>');
  const [before = '', after = ''] = document.split('Cinéma');
  // One byte for the "é", which is broken UTF-8 before an "m", while the title keeps its two
  // bytes.
  const cinema = Buffer.from('Cin\xE9ma', 'latin1');
  const bytes = Buffer.concat([Buffer.from(before), cinema, Buffer.from(after)]);
  expect(read(bytes).programmes).toMatchObject([{ title: 'Soirée', description: 'Cinéma' }]);
});

// The order of the titles matters. "Wiadomości" is clearly broken as UTF-8, and the reader
// remembers that. "PODRÓŻ" then has the bytes D3 AF, which happen to be one good UTF-8 letter, too
// few to change its mind.
test.each([
  // In capitals some of its words are UTF-8, too.
  ['ISO-8859-2', { Ó: 0xd3, Ż: 0xaf, Ł: 0xa3, ś: 0xb6 }, ['Wiadomości', 'PODRÓŻ', 'PÓŁNOC']],
  [
    'windows-1251',
    { Е: 0xc5, ё: 0xb8, Д: 0xc4, д: 0xe4, о: 0xee, м: 0xec },
    ['Дом', 'Её дом', 'Её'],
  ],
])('texts that are no UTF-8 are in %s if the guide says so', (encoding, letters, titles) => {
  const declaration = `<?xml version="1.0" encoding="${encoding}"?>`;
  const codes = new Map(Object.entries(letters));
  const document = titles.map((title) => programme(`<title>${title}</title>`)).join('');
  // Every letter beyond ASCII in the titles needs its code in the table, as others would be
  // written with a wrong byte.
  const bytes = Array.from(document, (letter) => codes.get(letter) ?? letter.charCodeAt(0));
  const named = Buffer.concat([Buffer.from(declaration), Uint8Array.from(bytes)]);
  // The second guide declares the same encoding but is really UTF-8, and has to give the same
  // titles.
  for (const guide of [named, declaration + document]) {
    expect(read(guide, { pieceLength: 50 }).programmes.map(({ title }) => title)).toEqual(titles);
  }
});

test('in a full guide every further programme counts as dropped', () => {
  const all = programme('<title>T</title>') + programme('') + programme('<title>T</title>');
  const { programmes, droppedCount } = read(all + programme(''), { maxProgrammes: 1 });
  // The first programme fills the guide. The three after it count, even the two without a title,
  // which would be passed over uncounted if there were room.
  expect([programmes.length, droppedCount]).toEqual([1, 3]);
});
