/*
 * Checks how candidates are made from the streams of addons and from entries of the search index,
 * above all which language each is found to be in. The cases for addons run through
 * candidatesFromAddon and those for the index through buildIndexCandidate, with small helpers that
 * fill in what a case leaves out. Many cases are texts that look like a language but are none: a
 * title, a size, a count, or a list of subtitles. A new rule for one way of writing can easily
 * break another, so the tables are best run as a whole.
 */
import { expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { entryOf } from '../search_index/testing/entries.ts';
import { candidatesFromAddon } from './addon_candidates.ts';
import { buildIndexCandidate, type EntrySource } from './index_candidate.ts';
import { withLikelyLanguages } from './likely_languages.ts';
import { candidateOf } from './testing/candidate_of.ts';

/**
 * The two ids differ so that a mix-up shows: candidate ids are built from recordId, while sourceId
 * stays 's1'.
 */
const addon = { id: 's1', name: 'Evening', configValues: { recordId: 'r1' } };

const candidatesOf = (...streams: readonly StremioStream[]) =>
  candidatesFromAddon(addon, streams, { title: 'Lamp', mediaKind: 'movie' });

test('a stream that cannot be opened is left out and changes no id of the others', () => {
  const url = 'http://films.test/a.mkv';
  // Of these four, the second has no address and the third has one that can't be parsed. The last
  // repeats the first and is kept, as equal addresses aren't merged.
  const ids = candidatesOf({ url }, { name: 'no address' }, { url: 'http://[' }, { url });
  expect(ids.map(({ id }) => id)).toEqual(['stremio:r1:0', 'stremio:r1:3']);
  expect(ids[0]).toMatchObject({ sourceId: 's1', sourceName: 'Evening', title: 'Lamp' });
});

// Sizes count in powers of 1024: "700 Mo" is 700 × 1,048,576 = 734,003,200 bytes. A videoSize
// above 0 wins over the text and is cut to a whole number, 7.9 to 7, while 0 leaves the word to "1
// GB". For the picture, the text wins over the file's name: "Home 720p" stays 720p beside a file
// of 2160p. Numbers of seeders, megabytes or kbps are no picture.
test.each<[StremioStream, object]>([
  [
    { name: 'A', title: 'B 2160p' },
    { label: 'A - B 2160p', qualityLabel: '4K' },
  ],
  [
    { name: 'A', title: 'A' },
    { label: 'A', qualityLabel: undefined },
  ],
  [{ title: '1080i' }, { label: '1080i', qualityLabel: '1080p' }],
  [{}, { label: 'Stream', sizeBytes: undefined }],
  [{ title: '1.5 GB' }, { sizeBytes: 1_610_612_736 }],
  [
    { name: 'A', description: '700 Mo' },
    { label: 'A - 700 Mo', sizeBytes: 734_003_200 },
  ],
  [
    { description: '1480 MB', behaviorHints: { filename: 'Lamp.2019.720p.mkv' } },
    { qualityLabel: '720p' },
  ],
  [
    { title: 'Home 720p', behaviorHints: { filename: 'Lamp.2019.2160p.mkv' } },
    { qualityLabel: '720p' },
  ],
  [{ title: 'Lamp.2019.4K.Remastered.1080p' }, { qualityLabel: '1080p' }],
  [{ title: 'Full HD' }, { qualityLabel: '1080p' }],
  [{ title: 'Lamp.2019.1080.WEB' }, { qualityLabel: '1080p' }],
  [{ title: '12.480' }, { qualityLabel: undefined }],
  [{ title: '3840×2160' }, { qualityLabel: '4K' }],
  [{ title: '1920x804' }, { qualityLabel: '1080p' }],
  [{ title: '720x576' }, { qualityLabel: '480p' }],
  [{ title: '👤 1080 💾 720 MB, 4800 kbps\nSeeders: 480' }, { qualityLabel: undefined }],
  [{ title: '12 Monkeys 18.4 GB' }, { sizeBytes: Math.round(18.4 * 1024 ** 3) }],
  [{ title: 'Größe: 1,5 GB' }, { sizeBytes: 1.5 * 1024 ** 3 }],
  [{ title: 'ꜱɪᴢᴇ: 2 ɢʙ' }, { sizeBytes: 2 * 1024 ** 3 }],
  [{ title: '2 Gb' }, { sizeBytes: undefined }],
  [{ title: '0 GB' }, { sizeBytes: undefined }],
  [{ title: '1 GB', behaviorHints: { videoSize: 7.9 } }, { sizeBytes: 7 }],
  [{ title: '1 GB', behaviorHints: { videoSize: 0 } }, { sizeBytes: 1024 ** 3 }],
  [{ url: 'http://films.test/stream.TS?a=1' }, { protocol: 'mpegTs' }],
  [{ url: 'http://films.test/hls/7' }, { protocol: 'hlsManifest' }],
])('the stream %j becomes %j', (stream, expected) => {
  // The address stands before the spread, so a case without one can still be opened and a case
  // about protocols can put in its own.
  const [candidate] = candidatesOf({ url: 'http://films.test/a.mkv', ...stream });
  expect(candidate).toMatchObject(expected);
});

test('what an addon is called tells nothing of its pictures', () => {
  // The stream repeats the addon's name, as its text is "4K Hub" and "Streamhut" on two lines. The
  // name is cut out before the picture is looked for, and "Streamhut" names none.
  const stream = { url: 'http://films.test/a.mkv', name: '4K Hub', title: 'Streamhut' };
  const wanted = { title: 'Lamp', mediaKind: 'movie' } as const;
  const [candidate] = candidatesFromAddon({ ...addon, name: '4K Hub' }, [stream], wanted);
  expect(candidate?.qualityLabel).toBeUndefined();
});

// A mark in the title outweighs the language of the category. For an episode the mark counts in
// the series' title only, since the episode's own may be about anything: "The French Patient (VF)"
// stays English.
test.each<[Partial<SearchIndexEntry>, string]>([
  [{ title: 'Lamp (VF)' }, 'fr'],
  [{ title: 'Lamp' }, 'en'],
  [{ mediaKind: 'episode', title: 'The French Patient (VF)', seriesTitle: 'Lamp' }, 'en'],
  [{ mediaKind: 'episode', title: 'The English Patient', seriesTitle: 'Lamp (VF)' }, 'fr'],
])('in an English category, the entry %j is spoken in %j', async (values, language) => {
  const streamUrl = Address.parse('http://films.test/a.mkv');
  const spoken = { languageCodes: new Set(['en']), languageSignal: 'explicit' } as const;
  // The case's values come last, so they win over the defaults.
  const entry = entryOf(values.title ?? '', { streamUrl, ...spoken, ...values });
  // Holds just the source and the options. The cast hides the rest from the type check, so if
  // buildIndexCandidate comes to need more, it shows only when the test runs.
  const context = { source: addon, options: { userAgent: 'Orvy' } } as unknown as EntrySource;
  const match = { entry, matchKind: 'titleFallback', confidence: 1, matchedTitle: 'lamp' } as const;
  const candidate = await buildIndexCandidate(context, match);
  // Compares the whole list: the language of the mark replaces 'en' and doesn't join it.
  expect([...(candidate?.languages ?? [])]).toEqual([language]);
});

// Three results are told apart: a code is the language of the subtitles, '' is a subtitled version
// whose language isn't known, as with "[L]", and undefined is no subtitled version. The last
// happens when sound is named as well, as in "[ITA] [SUB ITA]", when the group holds both kinds,
// as in "VF & VOSTFR", or when the word is part of a title, as in "FR - The Sub".
test.each([
  ['Legends VOSTFR', 'FILMS', 'fr'],
  ['AR-SUB - Legends', 'FILMS', 'ar'],
  ['Legends (2014) [LEGENDADO]', 'FILMES', 'pt'],
  ['Legends - Norsk tekst', 'FILMER', 'no'],
  ['Legends SUB ITA', 'FILM ITALIANI', 'it'],
  ['Legends SUB ITA', 'CINEMA', 'it'],
  ['Legends (2014) [IT] SUB ITA', 'CINEMA', 'it'],
  ['Legends', 'IT | FILM SUB ITA', 'it'],
  ['Legends [L]', 'FILMES', ''],
  ['DE - Legenden OmU', 'KINO', 'de'],
  ['Legends', 'FILMY NAPISY', 'pl'],
  ['Legends', 'TÜRKÇE ALTYAZI', 'tr'],
  ['Legends', 'PELICULAS SUBTITULADAS', 'es'],
  ['Legends', 'أفلام مترجمة', 'ar'],
  ['Legends', 'VOSTFR', 'fr'],
  ['Legends S01E02 VOSTFR', 'SERIES', 'fr'],
  ['Legends VF', 'VF & VOSTFR', undefined],
  ['Legends', 'FILMY LEKTOR I NAPISY', undefined],
  ['Legends 2014 Hindi 1080p ESubs', 'HINDI', undefined],
  ['Legends 2014 ITA ENG SUB ITA ENG', 'FILM ITALIANI', undefined],
  ['Legends (2014) [ITA] [SUB ITA]', 'CINEMA', undefined],
  ['Legends [MULTI] SUBS', 'FILMS', undefined],
  ['FR - The Sub', 'FILMS', undefined],
  ['FR - Vose', 'FILMS', undefined],
  ['FR - Sans titre', 'FILMS', undefined],
  ['Legends S01E02 - The Text', 'Legends', undefined],
])('%j of the group %j is only read in %j', async (title, group, language) => {
  const url = Address.parse('http://films.test/a.mkv')!;
  // The kind follows from the title, so a case about an episode must contain "S01".
  const kind = title.includes('S01') ? 'episode' : 'movie';
  const entry = SearchIndexEntry.fromM3uItem({ title, group, url, kind }, 's1', new Date())!;
  const context = { source: addon, options: { userAgent: 'Orvy' } } as unknown as EntrySource;
  const match = { matchKind: 'titleFallback', confidence: 1, matchedTitle: 'legends' } as const;
  const candidate = await buildIndexCandidate(context, { entry, ...match });
  // The check of isSubtitled comes first, because joining an empty set gives '' and would look
  // like no subtitled version at all.
  expect(candidate?.isSubtitled ? [...candidate.languages].join() : undefined).toBe(language);
});

// A version subtitled in French suggests that the unmarked one beside it is French, but one
// subtitled in Arabic suggests nothing.
test.each([
  ['fr', 'fr'],
  ['ar', undefined],
])('beside a version subtitled in %j the one that tells no language is in %j', (read, heard) => {
  const subtitled = candidateOf('subtitled', { language: read, isSubtitled: true });
  const [unmarked] = withLikelyLanguages([candidateOf('unmarked'), subtitled]);
  expect(unmarked?.likelyLanguage).toBe(heard);
});

/**
 * Puts the verdict into one string to keep the tables short: "likely en" is a guess, "read in fr"
 * is subtitled, "en ja" is told outright and '' is unknown. Languages stand in the order of the
 * set, so a case fixes their order too.
 */
const spokenIn = (stream: StremioStream, name = addon.name): string => {
  const wanted = { title: 'Lamp', mediaKind: 'movie' } as const;
  const offered = [{ url: 'http://films.test/a.mkv', ...stream }];
  const [candidate] = candidatesFromAddon({ ...addon, name }, offered, wanted);
  const { languages, isSubtitled, languageSignal } = candidate!;
  // The signal is neutral also when nothing was found, so the set must hold something to count as
  // a guess.
  const isGuess = languageSignal === 'neutral' && languages.size > 0;
  return `${isGuess ? 'likely ' : ''}${isSubtitled ? 'read in ' : ''}${[...languages].join(' ')}`;
};

// Signs split a line into pieces: "🔊 🇮🇹 📝 🇩🇪/🇪🇸" gives one for sound and one that begins with 📝,
// which is dropped, so only "it" is left. In "🇩🇪 | 🇫🇷 subs" the bar between two languages becomes
// a comma first, so both flags belong to "subs" and neither is heard. What is denied goes before
// all this: without "VF: ❌", only VOSTFR remains and the stream is read in French. "likely en"
// needs the name of a file or "multi" in the text; a mere "1080p" gives ''.
test.each<[string, StremioStream, string]>([
  ['flags', { title: 'Lamp.2019.1080p.WEB\n👤 12 💾 2 GB\n🇬🇧 / 🇯🇵' }, 'en ja'],
  ['the file and flags', { title: 'Lamp.2019.German.DL.1080p\n🇬🇧/🇩🇪' }, 'de en'],
  ['words', { description: '🎬 Lamp (2019)\n🔊 Dual Audio (Hindi, English)' }, 'hi en'],
  ['the file alone', { behaviorHints: { filename: 'Lamp.2019.iTALiAN.1080p.mkv' } }, 'it'],
  ['what is only read', { title: 'Lamp.2019.VOSTFR.1080p.WEB\n🇬🇧/🇫🇷' }, 'read in fr'],
  ['subtitles beside it', { title: '1080p\n🔊 English\n💬 🇩🇪 🇫🇷\nSubs: 🇪🇸' }, 'en'],
  ['subtitles without a colon', { title: '🇬🇧 / 🇩🇪\n📝 Subs EN FR' }, 'en de'],
  ['subtitles on the same line', { title: '1080p\n🔊 🇮🇹 📝 🇩🇪/🇪🇸' }, 'it'],
  ['subtitles in front', { title: '💬 🇫🇷 🇪🇸 🔊 🇮🇹' }, 'it'],
  ['a list behind a comma', { title: 'French audio, English & German subs' }, 'fr'],
  ['subtitles behind a comma', { title: '1080p 🇩🇪 audio, 🇬🇧 subs' }, 'de'],
  ['subtitles behind a bar', { title: 'Audio: Italian | Subtitles: English, German' }, 'it'],
  ['subtitles in other words', { title: 'Ton: Deutsch\nUntertitel: Englisch, Spanisch' }, 'de'],
  ['a list of subtitles', { title: 'Audio: ENG | JPN\nSous-titres: FRE | GER • ITA' }, 'en ja'],
  [
    'languages behind "subtitled in"',
    { title: 'Lamp.2019.1080p.WEB\nSubtitled in 🇫🇷 🇩🇪' },
    'likely en',
  ],
  ['the same in other words', { title: 'Deutsch, untertitelt auf Englisch' }, 'de'],
  ['a subtitled version', { title: '1080p\nLegendado em português' }, 'read in pt'],
  ['the first of its subtitles', { title: 'Subtitled in French | German' }, 'read in fr'],
  ['a version before its picture', { title: 'VOSTFR en HD' }, 'read in fr'],
  ['tags of subtitles', { title: '[Team] Lamp [1080p][Multiple Subtitle][ENG][POR-BR]' }, ''],
  ['tags behind "Subs"', { title: '1080p Subs: [ENG] [FRE]' }, ''],
  ['flags of subtitles alone', { title: 'Lamp.2019.1080p.WEB\nCC 🇩🇪 🇪🇸' }, 'likely en'],
  ['flags before "subs"', { title: 'Lamp.2019.1080p.WEB\n🇩🇪 | 🇫🇷 subs' }, 'likely en'],
  ['flags by the alphabet', { title: '1080p\n🇩🇪 🇪🇸 🇬🇧' }, 'en de es'],
  ['headings', { title: 'Sprache: Deutsch, Größe: 1,4 GB\nUntertitel: Englisch' }, 'de'],
  ['a tag', { title: 'Voxel (DE/EN)' }, 'de en'],
  ['a word behind a host', { title: 'Server 2 - Deutsch' }, 'de'],
  ['a word before a host', { title: 'Deutsch - Server 2' }, 'de'],
  ['a tag before a host', { title: '[DE] Voxel 1080p' }, 'de'],
  ['two tags before it', { title: '[FRE/ENG] 1080p Voxel' }, 'fr en'],
  ['codes without a colon', { title: '1080p\nAudio FRE Sottotitoli ENG ITA' }, 'fr'],
  ['a version before a colon', { title: 'VF: 1080p' }, 'fr'],
  ['a word with marks before it', { title: 'हिन्दी: Server 2' }, 'hi'],
  ['two words before it', { title: 'Sub Ita: Server 2' }, 'read in it'],
  ['two words behind a sign', { title: '▶️ SUB ITA: Server 2' }, 'read in it'],
  ['a language of subtitles', { title: '🎬 Napisy PL: 1080p' }, 'read in pl'],
  ['that of subtitles behind a list', { title: 'Audio: JA Subs EN: HD' }, 'ja'],
  ['what names subtitles', { title: '1080p Napisy: PL' }, 'read in pl'],
  ['a list behind a picture', { title: '1080p Audio: HI, EN' }, 'hi en'],
  ['a foreign word', { title: 'Japonais 1080p' }, 'ja'],
  ['a version', { title: 'Versión española Full HD' }, 'es'],
  ['other letters', { title: '𝗚𝗲𝗿𝗺𝗮𝗻 1080p' }, 'de'],
  ['small capitals', { title: 'ɢᴇʀᴍᴀɴ 1080p' }, 'de'],
  ['sound before subtitles', { title: '🇯🇵 (🇬🇧 subs)' }, 'ja'],
  ['codes before a picture', { title: 'LAT-ENG 1080p' }, 'es en'],
  ['a code beside a small picture', { title: 'SD FR 480p' }, 'fr'],
  ['small codes', { title: 'Dual Audio • hin-eng' }, 'hi en'],
  ['codes', { title: '1080p • 🎧 HI, EN • 💬 FR, ES' }, 'hi en'],
  ['an abbreviation', { title: 'Lamp.2019.1080p.WEB\nST: 🇫🇷 🇩🇪' }, 'likely en'],
  ['Indian subtitles', { title: '1080p Hindi ESubs' }, 'hi'],
  ['many subtitles', { title: 'Lamp.2019.1080p.WEB\nMulti Subs / 🇬🇧 / 🇩🇪' }, 'likely en'],
  ['the letters of a file', { title: 'Лампа (2019) WEB-DL 1080p' }, 'likely ru'],
  ['a file that names none', { title: 'Lamp.2019.1080p.WEB\n💬 Multi-Subs' }, 'likely en'],
  ['a mere "MULTi"', { title: 'Lamp.2019.MULTi.1080p.WEB' }, 'likely en'],
  ['a list before its size', { title: '4K 🔊 HI Size: 2.1 GB' }, 'hi'],
  ['a code behind its size', { title: 'Voxel | 💾 2.1 GB | FR | 💬 IT EN' }, 'fr'],
  ['a language before its size', { title: 'Quality: 720p - Lingua: GER - 2.1 GB' }, 'de'],
  ['a language before French subtitles', { title: '2 GB - (ITA) - Sous-titres : FR, EN' }, 'it'],
  ['how many share it', { title: '1080p SE: 5' }, ''],
  ['a language before how many share it', { title: '1080p German SE: 57' }, 'de'],
  ['its size and who has it', { title: '1080p Tam: 2 GB\nSubido por: Ana' }, ''],
  ['how long it lasts', { title: '1080p Est: 2h' }, ''],
  ['that it is only read', { title: 'Dublado: Não\nLegendado: Sim' }, 'read in pt'],
  ['the same by signs', { title: 'VF: ❌ VOSTFR: ✅' }, 'read in fr'],
  ['nothing', { title: '1080p' }, ''],
])('%s tells what an addon offers it in', (_, stream, expected) => {
  expect(spokenIn(stream)).toBe(expected);
});

// The addon's name is asked only when the stream itself tells nothing, and then gives a guess.
// "VF" in the title tells French, so the German of the addon no longer matters.
test('an addon may be in one language as a whole', () => {
  expect(spokenIn({ title: '1080p' }, 'Filme Deutsch')).toBe('likely de');
  expect(spokenIn({ title: '1080p' }, 'ꜰɪʟᴍᴇ ᴅᴇᴜᴛꜱᴄʜ')).toBe('likely de');
  expect(spokenIn({ title: '1080p VF' }, 'Filme Deutsch')).toBe('fr');
  // The stream's name equals the addon's and is cut out before languages are looked for. If it
  // stayed, "Deutsch" would count as heard, and a version that is only read counts just where
  // nothing is heard.
  expect(spokenIn({ name: 'Filme Deutsch', title: '1080p OmU' }, 'Filme Deutsch')).toBe(
    'read in de',
  );
});

// The title is cut out of the text first, so "Johnny English" leaves only "Deutsch". Case matters
// there: the film "It" doesn't remove the tag "[IT]". "IT: Welcome to Derry" isn't the wanted
// title's wording, but "IT:" without a number behind it is dropped as no language. In "Título: Não
// Sou Italian" the "Não" isn't taken for a denial, as other words follow; otherwise the title
// would no longer be found whole and "Italian" would count.
test.each([
  ['Johnny English', '🎬 Johnny English\nDeutsch', 'de'],
  ['Johnny English', 'Johnny English 1080p', ''],
  ['The Italian Job', 'The Italian Job: 1080p', ''],
  ['Ça : Bienvenue à Derry', 'IT: Welcome to Derry', ''],
  ['PK', 'PK (2014) [1080p] [WEB]', 'en'],
  ['1917', '1917 1080p', ''],
  ['It', '[IT] Voxel', 'it'],
  ['Não Sou Italian', 'Título: Não Sou Italian\nÁudio: PT', 'pt'],
])('the title %j tells no language in %j', (title, written, language) => {
  const stream = { url: 'http://films.test/a.mkv', title: written };
  const [candidate] = candidatesFromAddon(addon, [stream], { title, mediaKind: 'movie' });
  // Guesses are in this set too, so 'en' for "PK" doesn't say whether the text told it.
  expect([...candidate!.languages].join()).toBe(language);
});

// Words and signs in the stream's name decide here, and each case is an answer of one stream, so
// there are no other names to compare it with. "Download" alone isn't enough, as "Download 2019
// 1080p" shows.
test.each([
  ['[DB download] Quarry', true],
  ['Depot ⏳', true],
  ['Meteor ⬇️ 4K', true],
  ['uncached Lamp 2019', true],
  ['Depot (not cached)', true],
  ['[DB+] Quarry', false],
  ['English Sub', false],
  ['Download 2019 1080p', false],
])('a service must fetch %j first: %s', (name, mustBeFetched) => {
  const [candidate] = candidatesOf({ url: 'http://films.test/a.mkv', name });
  // A candidate without an offer would give undefined, which fails the cases that expect false as
  // well.
  expect(candidate?.offer?.mustBeFetched).toBe(mustBeFetched);
});
