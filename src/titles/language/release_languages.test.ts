/*
 * Runs names of releases and short descriptions of streams through `languagesOfRelease` and
 * compares the languages found with a string of codes. Each row flattens the heard and the read
 * set into one text, so a single `toBe` covers both.
 */
import { expect, test } from 'vitest';
import { languagesOfRelease } from './release_languages.ts';

// An empty string expects no language at all. "ENG.SUBS" is such a row: English subtitles are
// neither heard nor make a film only read, while "German.Subbed" gives "only read: de".
test.each([
  ['The.French.Dispatch.2021.1080p.WEB-DL.DDP5.1.H.264-ABC', ''],
  ['The.French.Dispatch.2021.FRENCH.1080p.WEB.H264-ABC', 'fr'],
  ['Dune FRENCH WEBRIP 1080p 2021', 'fr'],
  ['Blade.Runner.2049.2017.German.DL.2160p.UHD.BluRay', 'de'],
  ['Heat.1995.MULTi.VFF.1080p.BluRay', 'fr'],
  ['Heat.1995.MULTi.1080p.BluRay', ''],
  ['Heat.1995.Multi-Subs.2160p.WEB-DL', ''],
  ['[Team] Heat - 05 [1080p][Multiple Subtitle][ENG][POR-BR][FRE]', ''],
  ['Heat.1995.iTA-ENG.1080p.BluRay', 'it en'],
  ['Heat (1995) [Hindi+English] 1080p', 'hi en'],
  ['Heat 1995 1080p Tam Hin Eng', 'ta hi en'],
  ['Heat.1995.BR-Rip.1080p.DTS-ES', ''],
  ['Heat.1995.UHD.BDRemux.2160p.Rus.Eng', 'ru en'],
  ['Heat.1995.1080p.BluRay.Hindi.English.DDP.5.1', 'hi en'],
  ['Heat.1995.PLDUB.1080p.BluRay.DTS-HD.MA.5.1', 'pl'],
  ['Ghosts.S01E02.The.Italian.Job.1080p.WEB', ''],
  ['Ghosts.S01E02.The.Italian.Job.GERMAN.1080p.WEB', 'de'],
  ['Ghosts.S01E03.Ben.1080p.WEB', ''],
  ['Ghosts S01E05 - The Greek', ''],
  ['Ghosts S01E05 - Deutsch', 'de'],
  ['The Italian Job', ''],
  ['[YTS.MX] The Italian Job', ''],
  ['Heat.1995.1080p.WEB.x264-ABC[YTS.LT]', ''],
  ['Heat.1995.1080p[Dual.ES]', 'es'],
  ['Deutsch Eng 5.1', 'de en'],
  ['Dual Audio (German, English)', 'de en'],
  ['Languages: English, French', 'en fr'],
  ['⚙️ Italian Tracker', ''],
  ['1080p VF', 'fr'],
  ['Heat.1995.1080p.WEB.ENG.SUBS', ''],
  ['Heat.1995.VOSTFR.1080p.WEB', 'only read: fr'],
  ['Heat.1995.German.Subbed.1080p.WEB', 'only read: de'],
  ['Heat.1995.SUB.ITA.1080p.WEB', 'only read: it'],
  ['1080p OmU', 'only read: de'],
])('%j is in %j', (text, expected) => {
  // `isOfFile` is left out, so no row here notices a change to it.
  const { heard, read } = languagesOfRelease(text);
  // Sets keep the order of insertion, so "iTA-ENG" must give "it en", not "en it". An empty `read`
  // set is truthy, too, and would give "only read: " instead of an empty string.
  expect(read ? `only read: ${[...read].join(' ')}` : [...heard].join(' ')).toBe(expected);
});
