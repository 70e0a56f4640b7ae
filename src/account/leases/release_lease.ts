import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { playbackLeaseProvider } from './playback_lease_notifier.ts';

/** Never fails: a lease that can't be given back ends by itself, and must not keep the next playback away. */
export async function releaseLease(
  providers: Reader,
  options?: { readonly pauseOnly: boolean },
): Promise<void> {
  const leases = providers.read(playbackLeaseProvider.notifier);
  await leases.releaseMainPlayback(options).catch((error: unknown) => {
    AppErrorReporter.report(error, 'release_lease');
  });
}
