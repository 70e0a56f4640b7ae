/*
 * Checks what becomes of missing, damaged and repeated parts of a backend document: some are left
 * out, others make the whole document unreadable.
 */
import { expect, test } from 'vitest';
import { readProfileSession } from './read_profile_session.ts';

const loadedAt = new Date('2026-12-24T20:00:00Z');

test('lists that were not sent are none, and not empty ones', () => {
  // The settings key is absent here, which reads as null, whereas a null list or one without items
  // reads as undefined.
  expect(readProfileSession({ favorites: null, progress: {} }, loadedAt)).toMatchObject({
    profile: { id: '', avatarKey: 'profile_red' },
    remoteSettings: null,
    favorites: undefined,
    progress: undefined,
    loadedAt,
  });
});

test("settings that can't be read are not taken for none at all", () => {
  expect(readProfileSession({ settings: 'none' }, loadedAt).remoteSettings).toBeUndefined();
});

test('the last word on the groups of a source counts, and an order only if it is one', () => {
  const entry = (preferences: object) => ({ source_id: 's1', preferences });
  // Both entries are for s1. The later visibility replaces the earlier one whole, so news is gone,
  // and "yes" counts as false. Its order is no list, so the first order stays, without the 7.
  const session = readProfileSession(
    {
      live_group_preferences: [
        entry({ news: false, __order__: ['sport', 7, 'news'] }),
        'damaged',
        entry({ sport: true, films: 'yes', __order__: 'news' }),
      ],
    },
    loadedAt,
  );
  expect(session.liveGroupVisibility.get('s1')).toEqual(
    new Map([
      ['sport', true],
      ['films', false],
    ]),
  );
  expect(session.liveGroupOrder).toEqual(new Map([['s1', ['sport', 'news']]]));
});

test.each([
  { profile: { name: 1 } },
  { favorites: [] },
  { progress: { items: 'none' } },
  { settings: { version: '2' } },
])('a document with %j is none', (document) => {
  expect(() => readProfileSession(document, loadedAt)).toThrow(TypeError);
});
