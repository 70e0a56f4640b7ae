/*
 * Runs the reason function over a table of source lists, from none at all to mixed kinds and
 * health, and checks the one reason it gives. Some health values are spelled with capitals, so the
 * rows also hold the lookup to ignoring case.
 */
import { expect, test } from 'vitest';
import { sourceOf } from '../../../sources/testing/source_of.ts';
import { noStreamReasonOf } from './no_stream_reason.ts';

const source = (type: string, indexState: 'idle' | 'ready' | 'empty', health = 'healthy') =>
  sourceOf(`${type} ${indexState}`, { type, indexState, health });

test.each([
  ['nobody was asked', [], 'noMatch'],
  [
    'one is still being read, another is broken',
    [source('xtream', 'idle'), source('m3u', 'ready', 'Down')],
    'sourceIndexing',
  ],
  ['an addon is never read', [source('stremio', 'idle')], 'noMatch'],
  [
    'all are broken or empty',
    [source('xtream', 'empty'), source('stremio', 'idle', 'ERROR')],
    'sourceUnhealthy',
  ],
  ['all are playlists', [source('m3u', 'ready')], 'noMatchM3uOnly'],
  ['one is a panel', [source('m3u', 'ready'), source('xtream', 'ready')], 'noMatch'],
] as const)('when %s', (_case, sources, reason) => {
  expect(noStreamReasonOf(sources)).toBe(reason);
});
