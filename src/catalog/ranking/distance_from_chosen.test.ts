/*
 * Checks which stream rankStreamCandidates recommends to a viewer who has played another one
 * before, mostly for the next episode. Streams are written as short texts: streamOf and offersOf
 * turn these into addon candidates, and textOf reads the text back from the url of the one that
 * wins. In between, goesOn takes the version of the marked stream, lets a case alter it as if it
 * had been kept differently, and ranks the later offers with it. Each case builds its own
 * candidates; they share just the ranking in german, whose rules often favour another stream than
 * the expected one, so that the earlier choice has to tip the balance.
 */
import { expect, test } from 'vitest';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import type { PlayedVersion } from '../../watch_state/played_version.ts';
import { candidatesFromAddon } from '../candidates/addon_candidates.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import type { CandidateRanking } from './compare_candidates.ts';
import { rankStreamCandidates } from './rank_stream_candidates.ts';

/**
 * The locale differs from the wanted language on purpose: what isn't in German is then ordered by
 * how well it suits someone who knows English. By languageRank an addon's plain English stream
 * gets 5 + 3.2 / 9, about 5.36, and one in a third language alone 5 + 8 / 9, about 5.89. The
 * quality rule names no target, so the better picture comes first. The source s3 is left out of
 * the priorities, and a case below needs that.
 */
const german: CandidateRanking = {
  rules: [{ criterion: 'language', value: 'de' }, { criterion: 'quality' }],
  locale: 'en',
  priorities: new Map([
    ['s1', 0],
    ['s2', 1],
  ]),
};

/** "name / title (file) #group", or "s2: name / title" of another addon. */
function streamOf(text: string): StremioStream {
  // Each part is optional and the dot takes line breaks, too, so any text matches and the
  // assertion holds. The first group is lazy to leave the file and the group to their own
  // brackets: "T / 4K (L.S01E01.2160p.mkv) #a" gives "T / 4K", "L.S01E01.2160p.mkv" and "a".
  // Neither of the last two may contain a space.
  const [, said = '', filename, bingeGroup] = /^(?:s\d: )?(.*?)(?: \((\S+)\))?(?: #(\S+))?$/su.exec(
    text,
  )!;
  // A text without the slash, such as "Lamp Clip", is all name and has no title.
  const [name, title] = said.split(' / ');
  // The whole text goes into the url, even the prefix, the file and the group, since textOf has to
  // give back exactly what a case expects.
  const url = `http://films.test/${encodeURIComponent(text)}`;
  return { url, name, title, behaviorHints: { filename, bingeGroup } };
}

/**
 * Every addon gets its own call, in the order s1, s2, s3, and keeps the order of its texts. One
 * with another prefix, such as "s4: ", would be dropped without a word.
 */
const offersOf = (texts: readonly string[]): readonly StreamCandidate[] =>
  ['s1', 's2', 's3'].flatMap((id) => {
    // The lookahead leaves the colon out, so that "s2: Voxel" gives "s2", the id itself. What has
    // no prefix belongs to s1; "Server 2 / 1080p" does, too, as its S is a capital and no colon
    // follows the number.
    const own = texts.filter((text) => (/^s\d(?=: )/.exec(text)?.[0] ?? 's1') === id);
    const addon = { id, name: 'Addon', configValues: {} };
    return candidatesFromAddon(addon, own.map(streamOf), { title: 'Lamp', mediaKind: 'episode' });
  });

/** What plays of `later` for whom chose the marked one of `offered` before. */
function goesOn(
  offered: readonly string[],
  later: readonly string[],
  keptOf: (version: PlayedVersion) => PlayedVersion = (version) => version,
): string {
  // One text has to be marked, or this throws; of several the first would count.
  const marked = offered.find((text) => text.startsWith('> '))!.slice(2);
  // The marks have to go before the candidates are made, or they would become part of the names
  // and urls. This happens to the offered texts alone, so the later ones must come without a mark.
  const before = offersOf(offered.map((text) => text.replace(/^> /, '')));
  // Found by its text, hence no two of the offered texts may be the same.
  const chosen = before.find((one) => textOf(one) === marked)!;
  const version = keptOf(StreamCandidate.version(chosen));
  // This has the shape that findChosenStream returns for an id that the index lacks. Without a
  // bond it stands for a choice by hand on this device, where the very stream counts and not just
  // its language and kind.
  const known = { id: chosen.id, isGone: true, version };
  return textOf(rankStreamCandidates(offersOf(later), german, known).recommended!);
}

const textOf = ({ url }: StreamCandidate) =>
  decodeURIComponent(String(url).replace('http://films.test/', ''));

// A row holds what the title says, the offers with the choice marked, the later offers and the one
// expected to play. In "the nearest picture" the quality rule alone would take 4K, rank 4, before
// 1080p, rank 3; but 720p was chosen, rank 2, and 1080p is only one step from that. The rows with
// s2 and s3 belong together: neither addon offers anything later, but s2 is among the priorities
// and its choice still leads to a similar stream, while that of s3 counts for nothing.
test.each<[string, readonly string[], readonly string[], string]>([
  [
    'the small picture of a server',
    ['Home / Original 4K (L.S01E01.2160p.mkv)', '> Home / 720p (L.S01E01.2160p.mkv)'],
    ['Home / Original 4K (L.S01E02.2160p.mkv)', 'Home / 720p (L.S01E02.2160p.mkv)'],
    'Home / 720p (L.S01E02.2160p.mkv)',
  ],
  [
    'the second host, whose files have no names',
    ['Voxel / 1080p Deutsch (x7f.mp4)', '> Doodad / 1080p Deutsch (b21.mp4)'],
    ['Voxel / 1080p Deutsch (99c.mp4)', 'Doodad / 1080p Deutsch (e0a.mp4)'],
    'Doodad / 1080p Deutsch (e0a.mp4)',
  ],
  [
    'one picture, though the group has all',
    ['Tow / L.S01E01.2160p.WEB-NB #t', '> Tow / L.S01E01.720p.WEB-YZ #t'],
    ['Tow / L.S01E02.2160p.WEB-NB #t', 'Tow / L.S01E02.720p.WEB-YZ #t'],
    'Tow / L.S01E02.720p.WEB-YZ #t',
  ],
  [
    'its language, where only the files tell that',
    ['Depot / 2.1 GB (L.S01E01.One.1080p.mkv)', '> Depot / 2.3 GB (L.S01E01.One.German.1080p.mkv)'],
    ['Depot / 2.3 GB (L.S01E02.Two.1080p.mkv)', 'Depot / 2.2 GB (L.S01E02.Two.German.1080p.mkv)'],
    'Depot / 2.2 GB (L.S01E02.Two.German.1080p.mkv)',
  ],
  [
    'a host whose words sound like a notice',
    ['Voxel / 1080p Deutsch', '> Tow / ready to play in your browser'],
    ['Voxel / 1080p Deutsch', 'Tow / ready to play in your browser'],
    'Tow / ready to play in your browser',
  ],
  [
    'another addon, while the chosen one only says something',
    ['> Tow / Auto', 's2: Voxel / 1080p English'],
    ['Tow / Login Required', 's2: Voxel / 1080p English'],
    's2: Voxel / 1080p English',
  ],
  [
    'the nearest picture',
    ['Voxel / 4K Deutsch', '> Voxel / 720p Deutsch'],
    ['Voxel / 4K Deutsch', 'Doodad / 1080p Deutsch'],
    'Doodad / 1080p Deutsch',
  ],
  [
    'its release, whatever else its group and the number of people say',
    ['T / L.S01E01.1080p.WEB-NB\n👤 1.2k #1', '> T / L.S01E01.1080p.BluRay-YZ\n👤 57 #2'],
    ['T / L.S01E02.1080p.WEB-NB\n👤 57 #3', 'T / L.S01E02.1080p.BluRay-YZ\n👤 1.3k #4'],
    'T / L.S01E02.1080p.BluRay-YZ\n👤 1.3k #4',
  ],
  [
    'the server, which has only a number',
    ['Server 1 / 1080p', '> Server 2 / 1080p', 'Server 3 / 1080p'],
    ['Server 3 / 1080p', 'Server 1 / 1080p', 'Server 2 / 1080p'],
    'Server 2 / 1080p',
  ],
  [
    'the service that has the file',
    ['[RX+] T / L.2019.1080p.mkv', '> [AX+] T / L.2019.1080p.mkv'],
    ['[RX+] T / L.2019.1080p.mkv', '[AX+] T / L.2019.1080p.mkv'],
    '[AX+] T / L.2019.1080p.mkv',
  ],
  [
    'its release, wherever the addon has found that',
    ['T / L.S01E01.German.1080p.WEB-NB\n⚙️ Hall', '> T / L.S01E01.German.1080p.WEB-YZ\n⚙️ Hall'],
    ['T / L.S01E01.German.1080p.WEB-NB\n⚙️ Hall', 'T / L.S01E01.German.1080p.WEB-YZ\n⚙️ Roof'],
    'T / L.S01E01.German.1080p.WEB-YZ\n⚙️ Roof',
  ],
  [
    'what names no file, beside its like that does',
    ['Voxel / 1080p Deutsch (x.mkv)', '> Voxel / 1080p Deutsch'],
    ['Voxel / 1080p Deutsch (x.mkv)', 'Voxel / 1080p Deutsch'],
    'Voxel / 1080p Deutsch',
  ],
  [
    'the second of those that are described alike',
    ['Voxel / 1080p Deutsch 👤 7', '> Voxel / 1080p Deutsch 👤 9'],
    ['Voxel / 1080p Deutsch 👤 12', 'Voxel / 1080p Deutsch 👤 3'],
    'Voxel / 1080p Deutsch 👤 3',
  ],
  [
    'a small picture, where nothing tells a language',
    ['Voxel / 4K', '> Voxel / 720p'],
    ['Voxel / 4K', 'Doodad / 720p'],
    'Doodad / 720p',
  ],
  [
    'the best picture, where nothing told one',
    ['> Voxel / Deutsch', 'Voxel / English'],
    ['Voxel / 480p Deutsch', 'Voxel / 1080p Deutsch'],
    'Voxel / 1080p Deutsch',
  ],
  [
    'its like, while the addon is silent',
    ['Voxel / 1080p Deutsch', '> s2: Doodad / 720p English'],
    ['Voxel / 1080p Deutsch', 'Voxel / 1080p English', 'Voxel / 720p English'],
    'Voxel / 720p English',
  ],
  [
    'nothing of an addon that was removed',
    ['Voxel / 1080p Deutsch', '> s3: Doodad / 720p English'],
    ['Voxel / 720p English', 'Voxel / 1080p Deutsch'],
    'Voxel / 1080p Deutsch',
  ],
  [
    'its language before the picture',
    ['Voxel / 1080p Deutsch', '> Voxel / 720p English'],
    ['Voxel / 720p Deutsch', 'Voxel / 1080p English'],
    'Voxel / 1080p English',
  ],
  [
    'the original, though only a flag tells that',
    ['Voxel 🇩🇪 / 1080p', '> Voxel 🇬🇧 / 1080p'],
    ['Voxel 🇩🇪 / 1080p', 'Voxel 🇬🇧 / 1080p'],
    'Voxel 🇬🇧 / 1080p',
  ],
  [
    'the original, though only the order of words tells that',
    ['Voxel / Audio: DE | Subs: EN', '> Voxel / Audio: EN | Subs: DE'],
    ['Voxel / Audio: DE | Subs: EN', 'Voxel / Audio: EN | Subs: DE'],
    'Voxel / Audio: EN | Subs: DE',
  ],
  [
    'the small picture of a flag',
    ['Voxel 🇬🇧 / 1080p', '> Voxel 🇬🇧 / 720p'],
    ['Voxel 🇬🇧 / 1080p', 'Voxel 🇬🇧 / 720p'],
    'Voxel 🇬🇧 / 720p',
  ],
  [
    'the Brazilian version beside the Portuguese one',
    ['> Voxel 🇧🇷 / 1080p', 'Voxel 🇵🇹 / 1080p'],
    ['Voxel 🇵🇹 / 1080p', 'Voxel 🇧🇷 / 1080p'],
    'Voxel 🇧🇷 / 1080p',
  ],
  [
    'the original of a release that has one more language by now',
    ['T / L.S01E01.German.1080p-NB\n🇩🇪', '> T / L.S01E01.1080p-YZ\n🇯🇵'],
    ['T / L.S01E02.German.1080p-NB\n🇩🇪', 'T / L.S01E02.1080p-YZ\n🇬🇧 🇯🇵'],
    'T / L.S01E02.1080p-YZ\n🇬🇧 🇯🇵',
  ],
  [
    'the original that has one more language by now, though only words tell that',
    ['Voxel / 1080p Deutsch', '> Doodad / 1080p English'],
    ['Voxel / 1080p Deutsch', 'Doodad / 1080p English, Spanish'],
    'Doodad / 1080p English, Spanish',
  ],
  [
    'the original that has one language less by now, though only flags tell that',
    ['Voxel 🇩🇪 / 1080p', '> Voxel 🇬🇧 🇪🇸 / 1080p'],
    ['Voxel 🇩🇪 / 1080p', 'Voxel 🇪🇸 🇮🇹 / 1080p', 'Voxel 🇬🇧 / 1080p'],
    'Voxel 🇬🇧 / 1080p',
  ],
  [
    'their own language once the release is without',
    ['T / L.S01E01.720p-NB\n🇩🇪', '> T / L.S01E01.1080p-YZ\n🇬🇧 🇩🇪'],
    ['T / L.S01E02.1080p-YZ\n🇬🇧', 'T / L.S01E02.720p-NB\n🇩🇪'],
    'T / L.S01E02.720p-NB\n🇩🇪',
  ],
  [
    'the original once the release has their own language, too',
    ['T / L.S01E01.1080p-NB\n🇬🇧', '> T / L.S01E01.1080p-YZ\n🇬🇧'],
    ['T / L.S01E02.1080p-YZ\n🇬🇧 🇩🇪', 'T / L.S01E02.1080p-NB\n🇬🇧'],
    'T / L.S01E02.1080p-NB\n🇬🇧',
  ],
  [
    'the original, where the files of all hosts have one name',
    ['Voxel / 1080p Deutsch (L.S01E01.mp4)', '> Doodad / 1080p English (L.S01E01.mp4)'],
    ['Doodad / 1080p Ita English (L.S01E02.mp4)', 'Voxel / 1080p English (L.S01E02.mp4)'],
    'Voxel / 1080p English (L.S01E02.mp4)',
  ],
  [
    'the subtitled version, though each episode has a name',
    ['Voxel / S01E01 One\nDeutsch', '> Voxel / S01E01 One\nUntertitelt auf Deutsch'],
    ['Voxel / S01E02 Two\nDeutsch', 'Voxel / S01E02 Two\nUntertitelt auf Deutsch'],
    'Voxel / S01E02 Two\nUntertitelt auf Deutsch',
  ],
  [
    'what would never play unasked',
    ['Voxel / 1080p Deutsch', '> Lamp Clip'],
    ['Voxel / 1080p Deutsch', 'Voxel / 720p Deutsch', 'Lamp Clip'],
    'Lamp Clip',
  ],
  [
    'no trailer that stands in its place',
    ['Voxel / 1080p Deutsch', '> 1080p'],
    ['[XY download] Voxel / 1080p Deutsch', 'Trailer 1080p'],
    '[XY download] Voxel / 1080p Deutsch',
  ],
  [
    'no notice that stands in its place',
    ['Voxel / 1080p Deutsch', '> Voxel / 1080p'],
    ['Voxel / 1080p Deutsch', 'Your subscription has expired'],
    'Voxel / 1080p Deutsch',
  ],
])('who chose by hand of an addon stays with %s', (_, offered, later, expected) => {
  expect(goesOn(offered, later)).toBe(expected);
});

// Neither stream is in German, and the quality rule prefers 2160p, rank 4 against 3, so only what
// was played before can put the 1080p one first.
test('what started in the place of a dead stream comes before it on the next day', () => {
  const offered = offersOf(['T / 2160p 🇬🇧 🇵🇱', 'T / 1080p 🇬🇧']);
  const { id } = offered[1]!;
  const version = StreamCandidate.version(offered[1]!);
  // Without "as const" the bond would widen to string and no longer fit VersionBond. It is the
  // bond that bondOf gives to a version that nobody chose.
  const chosen = { id, isGone: true, version, bond: 'unasked' } as const;
  expect(rankStreamCandidates(offered, german, chosen).recommended?.id).toBe(id);
});

test.each([
  ['S1E3', 'S1E4'],
  ['1x03', '1x04'],
  ['S1E3 SE: 57', 'S1E4 SE: 61'],
  ['Staffel 1 Folge 3', 'Staffel 1 Folge 4'],
])('the next episode comes from the same host, though that writes %j and then %j', (now, next) => {
  // The two servers differ in nothing but their number, which must not be confused with the
  // numbers of the episode. The stream that says Deutsch is there to win if the choice is lost.
  const offered = (code: string) => [
    `Voxel / ${code} Deutsch`,
    `Server 1 / ${code}\nAuto`,
    `Server 2 / ${code}\nAuto`,
  ];
  const [own, first, second] = offered(now);
  expect(goesOn([own!, first!, `> ${second!}`], offered(next))).toBe(`Server 2 / ${next}\nAuto`);
});

test.each<[string, readonly string[], readonly string[], string]>([
  [
    'its language, where all files have one name',
    ['Voxel / English (index.m3u8)', '> Voxel / Deutsch (index.m3u8)'],
    ['Voxel / Deutsch (index.m3u8)', 'Voxel / English (index.m3u8)'],
    'Voxel / Deutsch (index.m3u8)',
  ],
  [
    'its place among the sizes of one file',
    ['Home / Original 4K (L.2019.2160p.mkv)', '> Home / 720p (L.2019.2160p.mkv)'],
    ['Home / Original 4K (L.2019.2160p.mkv)', 'Home / 720p (L.2019.2160p.mkv)'],
    'Home / 720p (L.2019.2160p.mkv)',
  ],
  [
    'the only one that has it, whatever was taken for its language',
    ['T / 4K (L.2019.2160p.mkv)', '> T / 720p\nCC 🇩🇪 (L.2019.720p.mkv)'],
    [
      'T / 4K (L.2019.2160p.mkv)',
      'T / 1080p 🇩🇪 (L.2019.1080p.mkv)',
      'T / 720p\nCC 🇩🇪 (L.2019.720p.mkv)',
    ],
    'T / 720p\nCC 🇩🇪 (L.2019.720p.mkv)',
  ],
  [
    'its group',
    ['T / 4K (L.S01E01.2160p.mkv) #a', '> T / 1080p (L.S01E01.1080p.YZ.mkv) #b'],
    [
      'T / 4K (L.S01E02.2160p.mkv) #a',
      'T / (L.S01E02.1080p.mkv)',
      'T / (L.S01E02.1080p.YZ.mkv) #b',
    ],
    'T / (L.S01E02.1080p.YZ.mkv) #b',
  ],
])('what earlier versions kept of a choice, little but its file, still tells %s', (...about) => {
  const [, offered, later, expected] = about;
  // Both tests read the version as it came in, so it doesn't matter that the copy has lost its
  // words by then. Of the marked streams just the one of Home has 2160p in it, in the name of its
  // file: it is kept as 4K although its title says 720p, and the 720p stream still has to win.
  const keptBefore = (version: PlayedVersion) => ({
    ...version,
    about: undefined,
    // The name of the file told it.
    quality: /2160p/.test(version.label) ? '4K' : version.quality,
    // So did all flags.
    language: version.about?.includes('CC 🇩🇪') ? 'de' : version.language,
  });
  expect(goesOn(offered, later, keptBefore)).toBe(expected);
});

test.each<[string, string, string, Partial<PlayedVersion>]>([
  ['took it for sound', 'Napisy: PL 👤 57', 'Napisy: PL 👤 61', { isSubtitled: false }],
  ['heard nothing in it', 'VF: 720p 1x03', 'VF: 720p 1x04', { language: '', about: undefined }],
])('a choice lasts although an earlier version %s: %j', (_, before, later, kept) => {
  // One rival has the wanted language, the other comes from the same host; neither may replace the
  // choice when part of what was kept is wrong.
  const others = ['Voxel / 1080p Deutsch', 'Tow / 1080p'];
  const offered = [...others, `> Tow / ${before}`];
  const next = `Tow / ${later}`;
  expect(goesOn(offered, [...others, next], (version) => ({ ...version, ...kept }))).toBe(next);
});

test.each<[string, Partial<PlayedVersion>]>([
  ['1080p Napisy: PL', { language: 'pl', isSubtitled: false }],
  ['S01E03 VOSTFR: 1080p', { language: 'en', isSubtitled: false }],
  ['S01E03 VOSTFR: 1080p 1.3 GB 👤 1.2k', { language: 'en', isSubtitled: false }],
])('who chose %j stays with it, though an earlier version misread that', (chosen, misread) => {
  // The first two rivals fit the misread languages: "Lektor PL" would win if "pl" were taken at
  // its word, and "English" if "en" were. The chosen one stays last, as the expectation below
  // relies on that.
  const offered = ['Voxel / Lektor PL', 'Voxel / English', 'Voxel / VF', `Voxel / ${chosen}`];
  const marked = offered.map((text) => (text.endsWith(chosen) ? `> ${text}` : text));
  // Turns the episode and the size into those of the next day: "S01E03" becomes "S01E04" and "1.3
  // GB" becomes "1.4 GB", while "1.2k" and "1080p" stay. The first row has neither, so its texts
  // are the same both times.
  const next = offered.map((text) => text.replaceAll(/(?<=E0|1\.)3/g, '4'));
  expect(goesOn(marked, next, (version) => ({ ...version, ...misread }))).toBe(next.at(-1));
});
