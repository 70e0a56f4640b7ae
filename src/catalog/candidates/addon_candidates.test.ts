import { expect, test } from 'vitest';
import type { StremioStream } from '../../sources/stremio/client/stremio_stream.ts';
import { rankStreamCandidates } from '../ranking/rank_stream_candidates.ts';
import { candidatesFromAddon } from './addon_candidates.ts';

/** What starts for a German whose first addon offers the one stream, and whose second addon the other. */
function startsOf(first: StremioStream, second: StremioStream | undefined, title = 'Lamp') {
  const offered = [first, second].flatMap((stream, place) => {
    const addon = { id: `s${place}`, name: 'Evening', configValues: {} };
    const streams = stream ? [{ url: `http://films.test/${place}`, ...stream }] : [];
    return candidatesFromAddon(addon, streams, { title, mediaKind: 'movie' });
  });
  const { recommended } = rankStreamCandidates(offered, {
    rules: [{ criterion: 'language', value: 'de' }, { criterion: 'quality' }],
    locale: 'de',
    priorities: new Map([
      ['s0', 0],
      ['s1', 1],
    ]),
  });
  return recommended?.label;
}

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
  expect(startsOf(notice, english)).toMatch('Lamp');
  expect(startsOf(notice, undefined)).toBeDefined();
});

test('a notice about a film that is called by a year takes its place neither', () => {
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
  expect(startsOf(trailer, undefined)).toBeUndefined();
});

test.each<[string, StremioStream, string?]>([
  ['tells only its host', { name: 'Streamhut', title: 'Server 2' }],
  ['tells only its picture', { name: 'Streamhut Player', title: '1080p' }],
  ['has a telling name', { name: 'Streamhut', title: 'Trailer Park 1080p' }, 'Trailer Park'],
  ['has its name in German', { name: 'Streamhut', title: 'Ein Licht in der Nacht 1080p' }],
  ['is a clip show', { name: 'Streamhut', title: 'The Clip Show 1080p' }],
])('what %s may well be in German', (_, stream, title) => {
  expect(startsOf(english, stream, title)).toMatch('Streamhut');
});

test('an episode that is called like a trailer starts', () => {
  expect(startsOf({ title: 'S01E02 The Trailer' }, undefined)).toBeDefined();
});

test('of two equal streams the one of the first addon starts', () => {
  expect(startsOf({ title: '1080p', name: 'A' }, { title: '1080p', name: 'B' })).toMatch('A');
  expect(startsOf({ title: '1080p', name: 'B' }, { title: '1080p', name: 'A' })).toMatch('B');
});

test('of two equal pictures the one without subtitles for others starts', () => {
  const [french, german, several] = ['French Subs', '🇩🇪', '🇫🇷 🇪🇸'].map((subtitles) => ({
    title: `🔊 English\n💬 ${subtitles}\n1080p`,
  }));
  expect(startsOf(french!, several)).toMatch('🇫🇷 🇪🇸');
  expect(startsOf(german!, several)).toMatch('🇩🇪');
});
