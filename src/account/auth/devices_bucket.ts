/*
 * Sorts the number of devices that used an account within the last 30 days into a coarse bucket. A
 * count that comes with the account's bootstrap wins; failing that, the device list is fetched and
 * counted here. A guest or an offline session gets no bucket, and one that can't be worked out is
 * left undefined.
 */
import type {
  AccountDevicesBucket,
  DevicesBucket,
} from '../../core/analytics/audience_dimensions.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { asyncProvider, family, provider } from '../../platform/providers/providers.ts';
import { syncApiProvider } from '../sync/sync_api.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';

const RECENT_MS = 30 * 24 * 60 * 60 * 1000;

/** Of the account that is signed in and online. */
export const accountDevicesBucketProvider = provider<AccountDevicesBucket | undefined>((ref) => {
  const { value: session } = ref.watch(accountSessionProvider);
  if (!session || session.offline) return undefined;
  const accountId = session.user.id;
  const { value: bootstrap, isLoading } = ref.watch(accountBootstrapProvider);
  if (bootstrap?.recentDeviceCount !== undefined) {
    return { accountId, bucket: bucketOf(bootstrap.recentDeviceCount) };
  }
  // The bootstrap may still bring a count, which would make the request for the device list
  // needless.
  if (isLoading) return undefined;
  return { accountId, bucket: ref.watch(recentDevicesBucketProvider(accountId)).value };
});

/** For backends that don't count the devices themselves. */
export const recentDevicesBucketProvider = family((_accountId: string) =>
  asyncProvider<DevicesBucket | undefined>(
    async (ref) => {
      try {
        const devices = await ref.watch(syncApiProvider).devices();
        const since = ref.read(clockProvider)().getTime() - RECENT_MS;
        const recent = devices.filter(({ lastSeenAt }) => lastSeenAt.getTime() > since);
        // Rows with the same id count once: a, a and b make 2, hence the bucket '2'.
        return bucketOf(new Set(recent.map(({ deviceId }) => deviceId)).size);
      } catch {
        return undefined; // The hits go out without it.
      }
    },
    { auto: true },
  ),
);

function bucketOf(count: number): DevicesBucket | undefined {
  if (count < 1) return undefined;
  if (count < 2) return '1';
  return count < 3 ? '2' : '3+';
}
