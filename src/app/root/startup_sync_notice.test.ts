/*
 * Checks how often a failed profile sync is told, by driving the sync's notifier by hand and
 * counting the queued notifications under fake time. Listening is a step of its own in each test,
 * because a failure may come before or after it.
 */
import { expect, test } from 'vitest';
import { accountSessionProvider } from '../../account/auth/account_session.ts';
import type { ProfileSession } from '../../account/profiles/read_profile_session.ts';
import { startupProfileSyncProvider } from '../../account/sync/startup_profile_sync.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import type { AccountSession } from '../../core/session/account_session.ts';
import {
  AsyncValue,
  override,
  provider,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { startupSyncNoticeProvider } from './startup_sync_notice.ts';

/**
 * Only the id is filled in, as the notice needs no more of a profile than its key.
 */
const kids = { profile: { id: 'kids' } } as ProfileSession;

function start(offline: boolean) {
  const time = new FakeTime();
  const session = AsyncValue.data({ offline } as AccountSession);
  const container = new ProviderContainer({
    overrides: [
      ...time.overrides,
      override(
        accountSessionProvider,
        provider(() => session),
      ),
    ],
  });
  const sync = container.read(startupProfileSyncProvider.notifier);
  const listen = () => container.listen(startupSyncNoticeProvider, () => undefined);
  const notices = async () => {
    const { length } = container.read(appNotificationsProvider);
    // Seven seconds are as long as the notice is shown, so the queue is empty again before the
    // next count.
    await time.pass(7000);
    return length;
  };
  return { sync, listen, notices };
}

test('that a profile could not be synchronised is told once, until it works again', async () => {
  const { sync, listen, notices } = start(false);
  listen();
  sync.markFailed(kids, new Error('SERVER'));
  expect(await notices()).toBe(1);
  // The same profile with the same error is the same failure, so it is not told twice.
  sync.markFailed(kids, new Error('SERVER'));
  expect(await notices()).toBe(0);
  sync.markFailed(kids, new Error('OTHER'));
  expect(await notices()).toBe(1);
  // A reset ends the failure, so the error told last counts as new again.
  sync.reset();
  sync.markFailed(kids, new Error('OTHER'));
  expect(await notices()).toBe(1);
});

test('a failure before anybody listened is told too', async () => {
  const { sync, listen, notices } = start(false);
  sync.markFailed(kids, new Error('SERVER'));
  // The failure is already there, and the notice finds it because its listener is also called with
  // the current state.
  listen();
  expect(await notices()).toBe(1);
});

test('it is not told while the account is offline anyway', async () => {
  const { sync, listen, notices } = start(true);
  listen();
  sync.markFailed(kids, new Error('SERVER'));
  expect(await notices()).toBe(0);
});
