/*
 * Checks the choice of the next step after a failed playback, one table row for each case. A row
 * gives the failure and what has been tried; its few flags are laid over a state in which nothing
 * was tried, and the whole answer is compared.
 */
import { expect, test } from 'vitest';
import { type PlaybackFailure, remedyFor, type Tried } from './remedy_for.ts';

const untried: Tried = {
  placeAgain: false,
  refusals: 0,
  network: false,
  newEngine: false,
  software: false,
  allSources: false,
};
const film = { cause: 'OPEN_FAILED', kind: 'unreachable', isLive: false } as const;
/**
 * The spread keeps OPEN_FAILED, the cause for which a refusal is asked again after a delay. The
 * same kind with SILENCE goes straight to the next source.
 */
const refused = { ...film, kind: 'refused' } as const;
const unplayable = { ...film, cause: 'NO_MEDIA', kind: 'unsupportedFormat' } as const;

/**
 * Without an argument the same stream is expected at once, with delayMs 0.
 */
const again = (delayMs = 0) => ({ next: 'again', delayMs });

// Refusals pick the delay by index: 0 gives 2000, 1 gives 4000, and 2 finds none left, so the next
// source is due.
test.each<[string, PlaybackFailure, Partial<Tried>, object]>([
  ['unreachable', film, {}, { next: 'next source' }],
  ['unreachable, the last one', film, { allSources: true }, { next: 'show it' }],
  ['a channel that is unreachable', { ...film, isLive: true }, {}, { next: 'wait' }],
  ['refused', refused, {}, again(2000)],
  ['refused again', refused, { refusals: 1 }, again(4000)],
  ['refused for good', refused, { refusals: 2 }, { next: 'next source' }],
  ['without a network', { ...film, cause: 'NO_NETWORK' }, {}, again(2000)],
  [
    'without a network for long',
    { ...film, cause: 'NO_NETWORK' },
    { network: true },
    { next: 'next source' },
  ],
  ['silent, since refused', { ...refused, cause: 'SILENCE' }, {}, { next: 'next source' }],
  ['unplayable', unplayable, {}, { next: 'in software' }],
  ['unplayable in software', unplayable, { software: true }, { next: 'next source' }],
  ['odd', { ...film, kind: 'unknown' }, { software: true }, { next: 'wait' }],
  [
    'without engine',
    { ...film, cause: 'ENGINE_FAILED' },
    { software: true },
    { next: 'in software' },
  ],
  ['broken off', { ...film, cause: 'BROKEN_OFF' }, {}, again()],
  [
    'broken off again',
    { ...film, cause: 'BROKEN_OFF' },
    { placeAgain: true },
    { next: 'next source' },
  ],
  [
    'elsewhere again',
    { ...film, cause: 'PLACE_MISSED' },
    { placeAgain: true },
    { next: 'next source' },
  ],
  ['on a full disk', { ...film, cause: 'DISK_FULL' }, {}, again()],
  [
    'on a full disk again',
    { ...film, cause: 'DISK_FULL' },
    { placeAgain: true },
    { next: 'nothing' },
  ],
])('what is %s', (_what, failure, tried, remedy) => {
  expect(remedyFor(failure, { ...untried, ...tried })).toEqual(remedy);
});
