/*
 * Pins two written forms: an identity built from loose values, which reads and compares the same
 * in whatever order they came, and the object that group visibility is encoded to, which gains an
 * `__order__` key only when an order is given.
 */
import { expect, test } from 'vitest';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import { encodeGroupPreferences } from '../../live/groups/encode_group_preferences.ts';

test('an identity is the same whatever the order of its values, and leaves absent ones out', () => {
  const identity = SyncIdentity.fromValues({ b: 1, a: 'x', c: null });
  expect(String(identity)).toBe('SyncIdentity(a=x|b=1)');
  expect(identity).toEqual(SyncIdentity.fromValues({ a: 'x', b: 1 }));
});

test('the order of groups is written only when there is one', () => {
  const visibility = new Map([['Sport', false]]);
  expect(encodeGroupPreferences(visibility, [])).toEqual({ Sport: false });
  expect(encodeGroupPreferences(visibility, ['Sport'])).toEqual({
    Sport: false,
    __order__: ['Sport'],
  });
});
