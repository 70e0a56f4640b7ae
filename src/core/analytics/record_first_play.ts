/*
 * Sends an activation event at the first play, guarded by a stored flag whose key holds the user's
 * id or `guest`. The flag is read and written before the event goes out, so a storage failure
 * means no event.
 */
import type { Ref } from '../../platform/providers/providers.ts';
import { clockProvider } from '../environment/clock.ts';
import { signedInSessionProvider } from '../session/account_session.ts';
import { keyValueStoreProvider } from '../storage/key_value_store.ts';
import { AnalyticsEvent } from './analytics_event.ts';
import { analyticsServiceProvider } from './analytics_service.ts';

const DAY_MS = 24 * 60 * 60 * 1000;

/** Tells once for each account, and once for guests, that something was played on this device. */
export async function recordFirstPlay(owner: Ref, label = 'unknown'): Promise<void> {
  const user = owner.read(signedInSessionProvider).value?.user;
  const key = `orvy_first_play_${user?.id ?? 'guest'}`;
  const store = owner.read(keyValueStoreProvider);
  try {
    if (await store.readStoredBool(key)) return;
    await store.writeStoredBool(key, true);
  } catch {
    return; // Better not counted than counted at every play.
  }
  // The owner may have gone while the store was awaited; nothing more is read through it then.
  if (!owner.isCurrent) return;
  const event = user
    ? new AnalyticsEvent('activation', 'first_play', label, daysSince(user.createdAt, owner))
    : new AnalyticsEvent('activation', 'first_play', `${label}:guest`);
  owner.read(analyticsServiceProvider).trackEvent(event);
}

/**
 * Whole days, rounded down: 47 hours give 1. A creation time ahead of the device's clock gives
 * undefined instead of a negative age.
 */
function daysSince(time: Date, owner: Ref): number | undefined {
  const ageMs = owner.read(clockProvider)().getTime() - time.getTime();
  return ageMs < 0 ? undefined : Math.floor(ageMs / DAY_MS);
}
