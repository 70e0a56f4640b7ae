import { expect, test, vi } from 'vitest';
import { queueSyncOpProvider, syncOpEnqueuerProvider } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import * as reports from '../../core/reporting/report_handled_error.ts';
import { encodeGroupPreferences } from '../../live/groups/encode_group_preferences.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';

vi.mock(import('../../core/reporting/report_handled_error.ts'), { spy: true });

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

test('a change that could not be queued is reported, and its writer goes on', async () => {
  const full = new Error('disk full');
  const failing = overrideValue(syncOpEnqueuerProvider, () => Promise.reject(full));
  const providers = new ProviderContainer({ overrides: [failing] });
  const identity = SyncIdentity.fromValues({ source_id: 's1' });
  await providers.read(queueSyncOpProvider)({ entity: 'source', action: 'delete', identity });
  expect(reports.reportHandledError).toHaveBeenCalledWith(full, {
    message: 'Failed to queue a sync op',
  });
});
