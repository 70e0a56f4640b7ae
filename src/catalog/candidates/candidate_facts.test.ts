/*
 * Checks the texts that a row shows for a candidate: its names, its size and the warning about a
 * doubtful match. Each case lays a few facts over one plain candidate, so that only these can
 * change the result. That candidate has an exact match and tells no language, so its label is its
 * title until a case adds tags.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { Address } from '../../platform/address/address.ts';
import { candidateNames, sizeText, warningText } from './candidate_facts.ts';
import type { StreamCandidate } from './stream_candidate.ts';

const candidate = (facts: Partial<StreamCandidate>): StreamCandidate => ({
  id: '1',
  sourceId: 's1',
  sourceName: 'Films',
  label: 'Lamp (1998)',
  url: Address.empty,
  title: 'Lamp',
  mediaKind: 'movie',
  protocol: 'progressive',
  headers: {},
  languages: new Set(),
  multiLanguage: false,
  matchKind: 'tmdbExact',
  languageSignal: 'neutral',
  episodes: [],
  ...facts,
});
/**
 * Enough to make a match unsure: the label then stays the title, and the tags move behind the
 * source's name.
 */
const alike = { matchKind: 'titleFallback', confidence: 0.95 } as const;
const french = new Set(['fr']);

test.each<[Partial<StreamCandidate>, string, string]>([
  [{ multiLanguage: true, qualityLabel: '1080p' }, 'Multi · 1080P', 'Films · Lamp (1998)'],
  [{ languages: french, languageSignal: 'explicit' }, 'FR', 'Films · Lamp (1998)'],
  [{ languages: french, qualityLabel: '4k' }, '4K', 'Films · Lamp (1998)'],
  [{}, 'Lamp (1998)', 'Films'],
  [{ qualityLabel: '4k', ...alike }, 'Lamp (1998)', 'Films · 4K'],
  [
    { languages: new Set(['en', 'fr']), languageSignal: 'explicit' },
    'EN/FR',
    'Films · Lamp (1998)',
  ],
])('a stream with %j is called %s', (facts, title, subtitle) => {
  expect(candidateNames(candidate(facts))).toEqual({ title, subtitle });
});

test.each([
  [
    '[DB+] Addon - Lamp.1998.MULTi.1080p.WEB-DL.DDP5.1.H.264-GROUP',
    'MULTi 1080p WEB-DL DDP5.1 H 264-GROUP',
  ],
  ['[DB+] Addon - Salt.Road.S01E02.FRENCH.mkv\n💾 4.2 GB', 'FRENCH mkv\n💾 4.2 GB'],
  ['[DB+] Addon - 1080p 2019 VF', '1080p 2019 VF'],
])('of %s a row shows what the other releases differ in', (label, rest) => {
  // Only its presence matters to candidateNames, which then shortens the label.
  const origin = {
    sourceId: 's1',
    type: 'movie',
    titleId: 'tt1',
    title: 'Lamp',
    name: '',
    at: 0,
  } as const;
  const { subtitle } = candidateNames(candidate({ label, origin, qualityLabel: '4K' }));
  expect(subtitle).toBe(`Films · [DB+] Addon - ${rest}`);
});

// One byte below a GiB is still counted in MB and rounds up to 1024. From 10 GB on the decimal is
// dropped: "1.5 GB", but "15 GB".
test.each([
  [700 * 2 ** 20, '700 MB'],
  [2 ** 30 - 1, '1024 MB'],
  [1.5 * 2 ** 30, '1.5 GB'],
  [15 * 2 ** 30, '15 GB'],
  [0, undefined],
  [undefined, undefined],
])('%s bytes are %s', (bytes, text) => {
  expect(sizeText(bytes)).toBe(text);
});

// A low confidence alone brings no warning with an exact match, and a stream that was chosen
// before loses its warning.
test.each<[Partial<StreamCandidate>, string | undefined]>([
  [{ confidence: 0.8 }, undefined],
  [alike, 'Correspondance incertaine'],
  [{ ...alike, wasChosen: true }, undefined],
])('of a stream with %j people read %s', (facts, text) => {
  expect(warningText(candidate(facts), lookupOrvyL10n('fr'))).toBe(text);
});
