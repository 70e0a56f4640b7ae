/*
 * Runs short playlists through the line parser and checks the entries and the state that come out.
 * Most cases build one "#EXTINF" line and one address, and look only at the first entry; the
 * others send several lines, since an entry is finished by its address, by the next "#EXTINF" or
 * by the end. The tables cover attributes, kinds, lines that may be headings, logos and guides.
 */
import { expect, test } from 'vitest';
import type { M3uEntry } from './m3u_entry.ts';
import { endM3uEntry, M3uParseState, parseM3uLine } from './parse_m3u_line.ts';

/**
 * No base is set, so relative addresses stay as written. The lines share one state, as those of a
 * single playlist do.
 */
function read(...lines: string[]): { entries: M3uEntry[]; state: M3uParseState } {
  const entries: M3uEntry[] = [];
  const state = new M3uParseState();
  const emit = (entry: M3uEntry): void => void entries.push(entry);
  for (const line of lines) parseM3uLine(line, state, emit);
  // Without this an entry whose only address is a doubtful one would be lost at the end of the
  // list.
  endM3uEntry(state, emit);
  return { entries, state };
}

/** The entry that these attributes and title make. */
function entryOf(extinf: string, url = 'http://h.test/1.ts'): M3uEntry | undefined {
  return read(`#EXTINF:-1 ${extinf}`, url).entries[0];
}

// A comma within quotes doesn't start the title: `group-title="A, B" Alpha` leaves "Untitled",
// while a `tvg-name` stands in for a missing title. Zero days give way to the next attribute, so
// "0", "3" and "9" make 3. 90000 seconds are 25 hours, which count as 2 days.
test.each([
  [
    'tvg-name="News, late" group-title="A, B",News, tonight',
    { title: 'News, tonight', group: 'A, B' },
  ],
  ['tvg-id="a" Alpha', { title: 'Untitled', tvgId: 'a' }],
  ['tvg-id="a,Alpha', { title: 'Alpha', tvgId: undefined }],
  ['tvg-id="a" tvg-name="B,The "Late" Show', { title: 'The "Late" Show', tvgId: 'a' }],
  ['tvg-id="a" group-title="A, B" Alpha', { title: 'Untitled' }],
  ['tvg-id="a" tvg-name="A, B"', { title: 'A, B' }],
  [',E=mc2', { title: 'E=mc2' }],
  [
    ', tvg-id="a" tvg-name="Alpha &amp; Omega" group-title="B&#039;s",Tom &amp; Jerry',
    {
      title: 'Tom & Jerry',
      tvgId: 'a',
      tvgName: 'Alpha & Omega',
      group: "B's",
      groupKey: 'B&#039;s',
    },
  ],
  [', tvg-name="Alpha"', { title: 'Alpha' }],
  ['tvg-id="a group-title="News",Alpha', { tvgId: 'a group-title=', group: 'News' }],
  ['x-tvg-id="" tvg-id=" a " tvg-id="b" tvg-name=" ",A', { tvgId: 'a', tvgName: '' }],
  ['tvg-chno="12abc" TVG-ID="a",A', { channelNumber: undefined, tvgId: undefined }],
  ['tvg-chno="0" tvg-logo="a:b//c d.png",A', { channelNumber: undefined }],
  ['tvg-chno="12",A', { channelNumber: 12 }],
  ['catchup="archive",A', { catchupType: undefined }],
  ['catchup="archive" catchup-source="?s={utc}",A', { catchupType: 'default' }],
  [
    'catchup="SHIFT" catchup-days="0" timeshift="3" tvg-rec="9",A',
    { catchupType: 'shift', catchupDays: 3 },
  ],
  ['catchup-time="90000",A', { catchupType: undefined, catchupDays: 2 }],
])('#EXTINF:-1 %s', (line, expected) => {
  expect(entryOf(line)).toMatchObject(expected);
});

// Neighbouring rows differ in the one thing that decides. "VOD SERIES" is a series group, since
// its "vod" is dropped before films are looked for again; in "VOD & SERIES" the "vod" stays, so
// the group is mixed and "Capítulo 4" no longer makes an episode. Only the path tells a file:
// "a.mkv?b=c.ts" is one, "a.m3u8?file=b.mkv" is not.
test.each([
  ['Films VOD', 'The Lamp', 'a.MKV', 'movie'],
  ['Live Sports', 'The Match 1080p', 'a.mkv', 'movie'],
  ['Live Sports', 'The Match', 'a.mkv', 'live'],
  ['Series', 'Salt Road S01E02', 'a.ts', 'episode'],
  ['Series', 'Salt Road', 'a.mp4', 'episode'],
  ['News', 'Salt Road S01E02', 'a.ts', 'live'],
  ['News', 'Salt Road S01E02', 'a.mkv?b=c.ts', 'episode'],
  ['Films', 'Cinema 24', 'a.m3u8?file=b.mkv', 'live'],
  ['Películas | Acción', 'Origen (2010)', 'a.mkv', 'movie'],
  ['Acción', 'Origen', 'movie/a.mkv', 'movie'],
  ['Acción', 'Origen', 'series/a.mkv', 'episode'],
  ['Acción', 'Cinema 24-07', 'series/a.ts', 'live'],
  ['FILMS', '3-10 to Yuma (2007)', 'a.mkv', 'movie'],
  ['FILMS', '4x4 (2019)', 'series/a.mkv', 'episode'],
  ['Drama', '4x4 (2019)', 'series/a.mkv|User-Agent=Late/1', 'episode'],
  ['FILMS', 'WWE RAW 2024-01-15', 'a.mkv', 'movie'],
  ['FILMS', 'Star Wars: Episode 3', 'a.mkv', 'movie'],
  ['Series', 'Naruto Shippuden Episode 366', 'a.ts', 'episode'],
  ['Movies & Series', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['Series', 'John Wick: Capítulo 4', 'movie/a.mkv', 'movie'],
  ['Movies & Series', 'Origen: Capítulo 4', 'series/a.mkv', 'episode'],
  ['SÉRIES', 'Origen', 'a.mkv', 'episode'],
  ['مسلسلات', 'الاختيار الحلقة 2', 'a.mkv', 'episode'],
  ['КИНО', 'Брат', 'a.mkv', 'movie'],
  ['КИНО', '2x2', 'a.ts', 'live'],
  ['TV SHOWS', 'Formula E 2024', 'a.ts', 'live'],
  ['UK | CINEMA', 'UK: E4 HD', 'a.ts', 'live'],
  ['UK | CINEMA', 'UK E4 HD', 'a', 'live'],
  ['24/7 SHOWS', '24/7 JOHN WICK CHAPTER 4', 'a.ts', 'live'],
  ['SERIE A', 'SERIE A - 02', 'a', 'live'],
  ['SERIE A', 'Salt Road - 02', 'a.mkv', 'episode'],
  ['Series', 'Salt Road S01E02', 'live/a.ts', 'live'],
  ['Series', 'S01E02 - Salt Road', 'a.ts', 'episode'],
  ['VOD SERIES', 'Babylon Folge 5', 'a.mkv', 'episode'],
  ['VOD SERIES', 'Origen (2010)', 'a.mkv', 'movie'],
  ['VOD & SERIES', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['VOD FILMS & SERIES', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['VOD/SERIES', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['SERIES + VOD', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['VOD ET SÉRIES', 'John Wick: Capítulo 4', 'a.mkv', 'movie'],
  ['VOD/SERIES', 'Babylon Folge 5', 'a.mkv', 'episode'],
  ['VOD/SERIES', 'Naruto Episode 366', 'a.mkv', 'episode'],
  ['VOD/SERIES', 'Naruto Episode 04', 'a.mkv', 'episode'],
  ['VOD/SERIES', 'Naruto Episode 10', 'a.mkv', 'episode'],
  ['VOD/SERIES', 'Naruto Episode 4', 'a.ts', 'episode'],
  ['Films et Séries', 'Naruto S1 - 02', 'a.mkv', 'episode'],
  ['Films et Séries', '4x4 (2019)', 'a.mkv', 'movie'],
  ['VOD | SERIES', 'Babylon Folge 5', 'a.mkv', 'episode'],
  ['FR/VOD SERIES', 'Babylon Folge 5', 'a.mkv', 'episode'],
  ['VOD EN SERIES', 'Babylon Folge 5', 'a.mkv', 'episode'],
  ['Series', 'Naruto - 02', 'series/7', 'episode'],
  ['Series', 'Naruto - 02', '7', 'live'],
  ['Series', 'UK: E4 HD', 'series/7', 'live'],
])('in the group %s, "%s" at %s is a %s', (group, title, file, kind) => {
  // The "/x/" gives folders such as "movie/" the slash in front that the folder patterns ask for.
  const entry = entryOf(`group-title="${group}",${title}`, `http://h.test/x/${file}`);
  expect(entry?.kind).toBe(kind);
});

// "Gone" gets no address before the next "#EXTINF" replaces it, and "#EXTGRP" sets no group.
// Addresses after the first have no details left and are called like their file; "100%.ts" can't
// be decoded and stays as it is, and without a file name the whole address is the title.
test('the details of a title wait for its address and are used once', () => {
  const { entries } = read(
    '#EXTINF:-1 group-title="Gone",Gone',
    '#EXTINF:-1 tvg-id="a",Alpha',
    '#EXTGRP:News',
    '20:45 is no address',
    ' http://h.test/a.ts ',
    'http://h.test/x/Canal%20Plus.ts',
    'http://h.test/100%.ts',
    'http://h.test/',
  );
  expect(entries.map(({ title, group, tvgId }) => [title, group, tvgId])).toEqual([
    ['Alpha', undefined, 'a'],
    ['Canal Plus.ts', undefined, undefined],
    ['100%.ts', undefined, undefined],
    ['http://h.test/', undefined, undefined],
  ]);
});

// "FR| GENERAL" is a heading because a blank follows the bar, whereas "live/7|User-Agent=…" goes
// on at once. Names with blanks pass if they have a scheme or end like a file.
test.each([
  ['==== HD ====', false],
  ['====HD====', false],
  ['--- U.S. 24/7 ---', false],
  ['★★★ FRANCE ★★★', false],
  ['FR: SPORTS HD', false],
  ['FR| GENERAL', false],
  ['live/7', true],
  ['?channel=7', true],
  ['/live/7?name=Alpha One', true],
  ['live/7|User-Agent=Late/1 (TV; Linux)', true],
  ['films/[One] The Lamp (2021).mkv', true],
  ['[One] The Lamp.mkv?token=a b', true],
  ['Télé/un', true],
  ['rtsp://h.test/Alpha One', true],
  ['udp:@239.0.0.1:5000', true],
])('between a channel and its address, "%s" is an address itself: %s', (line, isAddress) => {
  const { entries } = read('#EXTINF:-1,Alpha', line, 'http://h.test/a.ts');
  // An address uses up the details of "Alpha", so the next one becomes an entry of its own; a
  // heading leaves them for it.
  expect(entries.map(({ title, url }) => [title, String(url)])).toEqual(
    isAddress
      ? [
          ['Alpha', line],
          ['a.ts', 'http://h.test/a.ts'],
        ]
      : [['Alpha', 'http://h.test/a.ts']],
  );
});

test.each(['live/stream one', '24/7 Films', 'live/one | User-Agent=TV', '//h.test/Alpha One'])(
  'where nothing better comes, "%s" is the address',
  (line) => {
    const { entries } = read('#EXTINF:-1,Alpha', line, '#EXTINF:-1,Beta', line);
    // "Alpha" is handed on by the second "#EXTINF", "Beta" only by the end of the list.
    expect(entries.map(({ title, url }) => [title, String(url)])).toEqual([
      ['Alpha', line],
      ['Beta', line],
    ]);
  },
);

// The whole text has to be such a filler word, so "none.png" stays; a web address is kept before
// that is even asked.
test.each([
  ['null', undefined],
  ['N/A', undefined],
  [' ', undefined],
  ['none.png', 'none.png'],
  ['https://h.test/null', 'https://h.test/null'],
])('the logo "%s" is %s', (logo, expected) => {
  expect(entryOf(`tvg-logo="${logo}",A`)?.logo?.toString()).toBe(expected);
});

// The first usable guide stays, and a header without one leaves room for a later header. Within a
// header `url-tvg` goes first: if it holds no web address, `x-tvg-url` isn't tried, hence the
// undefined.
test.each([
  [
    ['#EXTM3U url-tvg="g.test/x.xml, http://g.test/e.xml.gz"', '#EXTM3U url-tvg="http://b.test"'],
    'http://g.test/e.xml.gz',
  ],
  [['#EXTM3U', '#EXTM3U x-tvg-url="https://b.test"'], 'https://b.test'],
  [['#EXTM3U url-tvg="g.test" x-tvg-url="http://b.test"'], undefined],
])('the header %j names the guide %s', (lines, guideUrl) => {
  expect(read(...lines).state).toMatchObject({ markerSeen: true, guideUrl });
});
