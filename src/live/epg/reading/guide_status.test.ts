/*
 * Checks which state a stored guide row gets at a fixed time, with the cases set right at the
 * limits and one millisecond beyond them. The first table varies age, error and address, the
 * second the counts of channels and programmes.
 */
import { expect, test } from 'vitest';
import { Address } from '../../../platform/address/address.ts';
import { guideStatusFromRow } from './guide_status.ts';

const now = new Date('2026-03-05T20:00:00Z');
const url = Address.parse('http://g.test/?password=lamp') ?? Address.empty;

test.each([
  ['2026-03-05T08:00:00.000Z', null, 'http://g.test/?password=', 'ready'],
  ['2026-03-05T07:59:59.999Z', null, null, 'stale'],
  ['2026-03-06T08:00:00.000Z', null, null, 'ready'],
  ['2040-01-01T00:00:00.000Z', null, null, 'stale'],
  ['2026-03-05T08:00:00.000Z', null, 'http://old.test/', 'stale'],
  ['2026-03-05T08:00:00.000Z', 'EPG_HTTP_503', null, 'error'],
  ['', null, null, 'stale'],
])('a guide of "%s" with the error %s, from %s, is %s', (updatedAt, error, from, state) => {
  // Without a `program_count` the guide isn't taken for empty, so twelve hours count: 08:00 is
  // just fresh at 20:00.
  const row = { updated_at_utc: updatedAt, last_error: error, fetched_url: from, channel_count: 3 };
  expect(guideStatusFromRow({ id: 'g', url }, row, now)).toEqual({
    guideId: 'g',
    state,
    updatedAt: updatedAt ? new Date(updatedAt) : undefined,
    channelCount: updatedAt ? 3 : 0,
  });
});

test.each([
  ['2026-03-05T19:00:00.000Z', 3, 0, 'ready'],
  ['2026-03-05T18:59:59.999Z', 3, 0, 'stale'],
  ['2026-03-05T18:59:59.999Z', 3, 1, 'ready'],
  // As it was kept before anything was counted.
  ['2026-03-05T18:59:59.999Z', 0, 0, 'ready'],
])('a guide of "%s" with %i channels and %i programmes is %s', (updatedAt, ...counts) => {
  const [channelCount, programmeCount, state] = counts;
  // Both times are the same, so a guide with channels but no programmes is newly empty and stays
  // fresh for one hour, from 19:00 to 20:00.
  const row = {
    updated_at_utc: updatedAt,
    last_attempt_at_utc: updatedAt,
    channel_count: channelCount,
    program_count: programmeCount,
  };
  expect(guideStatusFromRow({ id: 'g', url }, row, now)).toMatchObject({ state, channelCount });
});
