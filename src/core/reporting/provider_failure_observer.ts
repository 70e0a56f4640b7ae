import type { FailureObserver, Provider } from '../../platform/providers/providers.ts';
import { isNetworkFailure } from './network_failure.ts';
import { reportHandledError } from './report_handled_error.ts';

const ORIGIN = 'container';

/** Reports every provider that fails, unless only the network is away. */
export const ProviderFailureObserver: FailureObserver = (provider, error) => {
  if (isNetworkFailure(error)) return;
  const name = shortProviderName(provider);
  reportHandledError(error, {
    tags: { error_origin: ORIGIN, provider: name },
    fingerprint: [ORIGIN, name],
    message: 'Container provider failure',
  });
};

/** Arguments are left out: they may name a source or a title. */
export function shortProviderName(provider: Provider<never>): string {
  const name = provider.group.name ?? 'unnamed';
  return provider.argument === undefined ? name : `${name}(…)`;
}
